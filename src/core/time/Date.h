// A calendar date and time of day, in the system's time zone. The program itself only asks for today and for the days
// of files; the calculations and names are for lists by date.
#pragma once

#include <compare>
#include <ctime>
#include <string_view>

// Nothing is checked; the calculations expect a valid date. The time of day stays when days, months or years are added.
struct CZR_Date {
  long year = 2001, month = 1, day = 1, hour = 0, minute = 0, second = 0;

  static CZR_Date Now();
  bool FromTimeT(std::time_t seconds);  // false, and unchanged, when it is out of range
  std::time_t ToTimeT() const;
  // "2024-03-05 14:07:09". False for any less, but what comes before the first fault is taken.
  bool Parse(std::string_view text);

  void AddDays(long days);
  void AddMonths(long months);  // the day is at most the month's last
  void AddYears(long years);
  int DaysInMonth(long ofMonth) const;  // in this year

  int GetWeekday() const;  // Sunday is 0
  // In English; empty for a month that is none.
  std::string_view GetMonthName() const;
  std::string_view GetMonthShortName() const { return GetMonthName().substr(0, 3); }
  std::string_view GetWeekdayName() const;
  std::string_view GetWeekdayShortName() const { return GetWeekdayName().substr(0, 3); }

  friend auto operator<=>(const CZR_Date&, const CZR_Date&) = default;  // the later is the greater
};
