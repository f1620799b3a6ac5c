#include "core/time/Date.h"

#include <algorithm>
#include <chrono>

#include "core/text/Numbers.h"
#include "core/text/String.h"

namespace {

std::chrono::sys_days Days(const CZR_Date& date) {
  using namespace std::chrono;
  return sys_days(year(int(date.year)) / unsigned(date.month) / 1) + days(date.day - 1);
}

}  // namespace

CZR_Date CZR_Date::Now() {
  CZR_Date now;
  now.FromTimeT(std::time(nullptr));
  return now;
}

bool CZR_Date::FromTimeT(std::time_t seconds) {
  std::tm local{};
  if (!localtime_r(&seconds, &local)) return false;
  *this = {local.tm_year + 1900L, local.tm_mon + 1L, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec};
  return true;
}

std::time_t CZR_Date::ToTimeT() const {
  std::tm local{};
  local.tm_year = int(year - 1900);
  local.tm_mon = int(month - 1);
  local.tm_mday = int(day);
  local.tm_hour = int(hour);
  local.tm_min = int(minute);
  local.tm_sec = int(second);
  local.tm_isdst = -1;  // summer time goes by the date
  return std::mktime(&local);
}

bool CZR_Date::Parse(std::string_view text) {
  const auto number = [&text](std::size_t at, std::size_t digits) { return ZR_StringToLong(text.substr(at, digits)); };
  if (text.size() <= 4) return false;
  year = number(0, 4);
  if (text[4] != '-' || text.size() <= 7) return false;
  month = number(5, 2);
  if (text[7] != '-' || text.size() < 10) return false;
  day = number(8, 2);
  text = ZR_Trim(text.substr(10));
  if (text.size() < 3) return false;
  hour = number(0, 2);
  if (text[2] != ':' || text.size() < 6) return false;
  minute = number(3, 2);
  if (text[5] != ':' || text.size() < 8) return false;
  second = number(6, 2);
  return true;
}

void CZR_Date::AddDays(long days) {
  const std::chrono::year_month_day sum(Days(*this) + std::chrono::days(days));
  year = int(sum.year());
  month = unsigned(sum.month());
  day = unsigned(sum.day());
}

void CZR_Date::AddMonths(long months) {
  const long sum = year * 12 + month - 1 + months;
  year = sum / 12;
  month = sum % 12 + 1;
  day = std::min<long>(day, DaysInMonth(month));
}

void CZR_Date::AddYears(long years) { AddMonths(12 * years); }

int CZR_Date::DaysInMonth(long ofMonth) const {
  if (ofMonth == 4 || ofMonth == 6 || ofMonth == 9 || ofMonth == 11) return 30;
  if (ofMonth != 2) return 31;
  return std::chrono::year(int(year)).is_leap() ? 29 : 28;
}

int CZR_Date::GetWeekday() const { return int(std::chrono::weekday(Days(*this)).c_encoding()); }

std::string_view CZR_Date::GetMonthName() const {
  constexpr std::string_view names[] = {"January", "February", "March",     "April",   "May",      "June",
                                        "July",    "August",   "September", "October", "November", "December"};
  return month >= 1 && month <= 12 ? names[month - 1] : std::string_view();
}

std::string_view CZR_Date::GetWeekdayName() const {
  constexpr std::string_view names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
  return names[GetWeekday()];
}
