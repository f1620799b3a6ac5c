#include "ui/controls/ControlEditBox.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "core/text/Ascii.h"
#include "ui/Notice.h"

namespace {

bool IsPoint(char16_t unit) { return unit == '.' || unit == ','; }

// A whole number at the start of the text, which it takes off together with the blanks around it.
std::optional<long> TakeWhole(std::string_view& text) {
  text = ZR_Trim(text);
  long value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || !ZR_IsDigit(text.front())) return std::nullopt;
  text = ZR_Trim(text.substr(std::size_t(end - text.data())));
  return value;
}

// "1/2" after its 1, and "1 1/2" or "1-1/2" after their first 1. Empty: there is a fraction that has no value.
std::optional<TypedNumber> ReadFraction(TypedNumber number, bool isNegative) {
  std::string_view rest = number.rest;
  double above = std::abs(number.value), whole = 0;
  if (!rest.starts_with('/')) {
    if (rest.starts_with('-')) rest.remove_prefix(1);
    const std::optional<long> next = TakeWhole(rest);
    if (!next || !rest.starts_with('/')) return number;
    whole = std::exchange(above, double(*next));
  }
  rest.remove_prefix(1);
  const std::optional<long> below = TakeWhole(rest);
  if (!below || *below == 0 || std::trunc(number.value) != number.value) return std::nullopt;
  const double value = whole + above / double(*below);
  return TypedNumber{isNegative ? -value : value, rest};
}

bool IsWhole(EditFilter filter) { return filter == EditFilter::SignedInteger || filter == EditFilter::Digits; }

// A box for whole numbers takes a separator, too, and rounds: without it, 12.5 would be 125.
std::optional<double> AsTyped(EditFilter filter, std::optional<double> value) {
  return value && IsWhole(filter) ? std::round(*value) : value;
}

}  // namespace

bool ZR_CanType(EditFilter filter, char16_t unit) {
  switch (filter) {
    case EditFilter::Any:
      return true;
    case EditFilter::Letters:
      return ZR_IsLetter(unit);
    case EditFilter::SignedInteger:
    case EditFilter::SignedDecimal:
      return ZR_IsDigit(unit) || IsPoint(unit) || unit == '-';
    case EditFilter::Digits:
    case EditFilter::UnsignedDecimal:
      return ZR_IsDigit(unit) || IsPoint(unit);
    case EditFilter::Identifier:
      return ZR_IsLetter(unit) || ZR_IsDigit(unit) || unit == '_';
  }
  return true;
}

std::optional<TypedNumber> ZR_ReadTypedNumber(std::string_view text) {
  text = ZR_Trim(text);
  if (text.starts_with('+')) text.remove_prefix(1);
  std::string number(text);
  std::ranges::replace(number, ',', '.');
  double value = 0;
  const auto [end, error] =
      std::from_chars(number.data(), number.data() + number.size(), value, std::chars_format::fixed);
  if (error != std::errc() || !std::isfinite(value)) return std::nullopt;
  const std::string_view rest = text.substr(std::size_t(end - number.data()));
  if (!rest.empty() && (ZR_IsDigit(rest.front()) || IsPoint(rest.front()))) return std::nullopt;  // "1,234.5"
  if (rest.size() > 1 && (rest[0] | 0x20) == 'e' && !ZR_IsLetter(rest[1])) return std::nullopt;   // "1e300" is not 1
  return ReadFraction({value, ZR_Trim(rest)}, text.starts_with('-'));
}

void CZR_ControlEditBox::SetFilter(EditFilter filter) {
  m_filter = filter;
  LimitTyping();
}

void CZR_ControlEditBox::SetMaxLength(long length) {
  m_maxLength = std::max(length, 0L);
  LimitTyping();
}

void CZR_ControlEditBox::LimitTyping() {
  m_impl.LimitTyping([filter = m_filter](char16_t unit) { return ZR_CanType(filter, unit); }, m_maxLength);
}

void CZR_ControlEditBox::SetText(std::string_view text) {
  m_value.reset();
  m_impl.SetText(text);
}

void CZR_ControlEditBox::SetInt(long value) { Update(double(value), 0); }

void CZR_ControlEditBox::SetDouble(double value, int decimals) {
  m_decimals = decimals;
  Update(value, decimals);
}

void CZR_ControlEditBox::Update(double value, int decimals) {
  const bool isNews = m_value != value || m_shown != Write(value, decimals);
  if (isNews || (!m_impl.IsBeingTyped() && GetText() != m_shown)) Display(value, decimals);
}

void CZR_ControlEditBox::ReadAnew() {
  if (m_value) m_value = Read(m_shown);
}

void CZR_ControlEditBox::Display(double value, int decimals) {
  m_value = value;
  m_shown = Write(value, decimals);
  m_impl.SetText(m_shown);
}

CZR_String CZR_ControlEditBox::Write(double value, int decimals) const {
  CZR_String text;
  text = ZR_FormatText("%.*f", std::clamp(decimals, 0, 15), value);
  if (text.starts_with('-') && text.find_first_of("123456789") == text.npos) text.DeleteLeft(1);  // "-0.00"
  return text;
}

std::optional<double> CZR_ControlEditBox::Read(std::string_view text) const {
  const std::optional<TypedNumber> number = ZR_ReadTypedNumber(text);
  return number ? std::optional(number->value) : std::nullopt;
}

std::optional<double> CZR_ControlEditBox::GetDouble() const {
  const CZR_String text = GetText();
  return m_value && text == m_shown ? m_value : AsTyped(m_filter, Read(text));
}

std::optional<long> CZR_ControlEditBox::GetInt() const {
  const std::optional<double> value = AsTyped(m_filter, Read(GetText()));
  return value && std::abs(*value) < 1e18 ? std::optional(long(*value)) : std::nullopt;
}

void CZR_ControlEditBox::SetRange(double min, double max, double step) {
  m_min = min;
  m_max = max;
  if (step != 0) m_step = step;
}

void CZR_ControlEditBox::AddSpinArrows(double min, double max, double step) {
  SetRange(min, max, step);
  m_impl.AddArrows([this](int delta) { Step(delta); });
}

void CZR_ControlEditBox::Step(int delta) {
  const bool isWhole = IsWhole(m_filter);
  const std::optional<double> value = isWhole ? AsTyped(m_filter, Read(GetText())) : GetDouble();
  if (!value || delta == 0) return;
  const double next = delta > 0 ? std::min(*value + m_step, m_max) : std::max(*value - m_step, m_min);
  if (isWhole) return Display(std::trunc(next), 0);
  m_decimals = m_spinDecimals;
  Display(next, m_decimals);
}

void CZR_ControlEditBox::OnEditEnd() {
  if (!m_value || GetText().empty()) return;
  const std::optional<double> typed = GetDouble();
  if (!typed) {
    ZR_ShowRefused(m_impl.GetWidget(), GetText());
    return m_impl.SetText(m_shown);
  }
  if (IsWhole(m_filter) && Read(GetText()) != typed) return Display(*typed, 0);
  m_value = typed;
  m_shown = GetText();
}
