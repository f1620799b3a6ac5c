#include "generators/QrCode.h"

#include <qrcodegen/qrcodegen.hpp>

#include "core/net/Url.h"
#include "core/text/Unicode.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Booleans.h"

namespace Text {
constexpr TextId kTooLongForCode{23002};
}

namespace {

// A typed text as a field of a card, in which a semicolon would end it.
CZR_String Escaped(std::string_view typed) {
  CZR_String text = ZR_CodeField(typed);
  text.ReplaceAll("\\", "\\\\");
  text.ReplaceAll(";", "\\;");
  return text;
}

template <class... Fields>
CZR_String Card(FormatFor<std::conditional_t<true, CZR_String, Fields>...> format, const Fields&... fields) {
  return ZR_FormatText(format, Escaped(fields)...);
}

// The date of change is a fixed one, so that the same card always gives the same code.
CZR_String BuildVCard(const CZR_VyrnQRContact& c) {
  return Card("BEGIN:VCARD\nVERSION:3.0\nN:%s;%s;;\nFN:%s %s\n", c.lastName, c.firstName, c.firstName, c.lastName) +
         Card("ORG:%s\nTITLE:%s\n", c.company, c.title) +
         Card("TEL;TYPE=WORK,VOICE:%s\nTEL;TYPE=HOME,VOICE:%s\n", c.workPhone, c.cellPhone) +
         Card("ADR;TYPE=WORK,PREF:;;%s;%s;%s;%s;%s\n", c.address, c.city, c.state, c.zip, c.country) +
         Card("LABEL;TYPE=WORK,PREF:%s\\n%s\\,%s %s\\n%s\n", c.address, c.city, c.state, c.zip, c.country) +
         Card("EMAIL:%s\n", c.email) + "URL:" + ZR_CodeField(c.website) + "\nREV:2008-04-24T19:52:43Z\nEND:VCARD";
}

// Readers guess what bytes mean, unless they are told that it is UTF-8.
std::optional<qrcodegen::QrCode> Encode(const CZR_String& payload) try {
  constexpr long kUtf8 = 26;
  std::vector<qrcodegen::QrSegment> segments = qrcodegen::QrSegment::makeSegments(payload.c_str());
  if (std::ranges::any_of(payload, [](unsigned char byte) { return byte >= 0x80; }))
    segments.insert(segments.begin(), qrcodegen::QrSegment::makeEci(kUtf8));
  return qrcodegen::QrCode::encodeSegments(segments, qrcodegen::QrCode::Ecc::LOW);
} catch (const std::length_error&) {
  return std::nullopt;
}

}  // namespace

CZR_String ZR_CodeField(std::string_view typed) {
  constexpr std::size_t kLongest = 511;
  CZR_String text = ZR_ValidUtf8(typed);
  std::size_t end = std::min(text.size(), kLongest);
  while ((text[end] & 0xC0) == 0x80) --end;
  text.resize(end);
  return text;
}

CZR_String CZR_VyrnQRCodeData::BuildPayload() const {
  const CZR_VyrnQRContact& c = contact;
  const CZR_String one = ZR_CodeField(first), two = ZR_CodeField(second);
  switch (kind) {
    case QrKind::BizCard:
      return Card("BIZCARD:N:%s;X:%s;T:%s;C:%s;A:%s,%s,%s %s;B:%s;E:%s;;", c.firstName, c.lastName, c.title, c.company,
                  c.address, c.city, c.state, c.zip, c.workPhone, c.email);
    case QrKind::MeCard:
      return Card("MECARD:N:%s %s;TEL:%s;ADR:%s,%s,%s,%s,%s;EMAIL:%s;URL:%s;;", c.firstName, c.lastName, c.workPhone,
                  c.address, c.city, c.state, c.zip, c.country, c.email, c.website);
    case QrKind::VCard:
      return BuildVCard(c);
    case QrKind::Email:
      return "mailto:" + one + (two.empty() ? "" : "?body=" + CZR_Url::Encode(two, "-._~"));
    case QrKind::Location:
      return "geo:" + one + "," + two;
    case QrKind::Sms:
      return "sms:" + one + ":" + two;  // phones take this text as it stands
    case QrKind::Telephone:
      return "tel:" + one;
    case QrKind::Url:
      return (ZR_IsEqualNoCase(one.substr(0, 4), "http") ? "" : "http://") + one;
    default:
      return one;
  }
}

Generated ZR_BuildQrCode(const CZR_VyrnQRCodeData& data) {
  const std::optional<qrcodegen::QrCode> code = Encode(data.BuildPayload());
  if (!code) return Text::kTooLongForCode;
  const ObjectPtr runs = ZR_NewShape();
  for (int y = 0; y < code->getSize(); ++y) {
    for (int x = 0; x < code->getSize(); ++x) {
      const int left = x;
      while (code->getModule(x, y)) ++x;  // false beyond the code's edge
      if (x > left) runs->GetPathList().AddRect(CZR_Rect{left, y, x, y + 1});
    }
  }
  CZR_VyrnObject* const all = runs.get();
  ObjectPtr shape = ZR_Unite({&all, 1}, Smoothing(false));
  if (!shape) return Text::kTooMuch;
  shape->SetName("QR");
  shape->SetFillColor(CZR_Color(StandardColor::Black));
  shape->SetStrokeColor(CZR_Color(StandardColor::Black));
  shape->SetStrokeType(StrokeType::None);
  // GetWidth and GetHeight give inches, as the size is.
  shape->ApplyMatrix(CZR_Matrix::Scaling(data.size / shape->GetWidth(), data.size / shape->GetHeight()),
                     TransformFlags::Bake);
  return shape;
}
