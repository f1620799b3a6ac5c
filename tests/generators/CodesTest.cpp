// Codes, as a scanner reads them.
#include "core/platform/RunProgram.h"
#include "document/objects/VyrnObject.h"
#include "generators/Barcode.h"
#include "generators/QrCode.h"
#include "tests/generators/Looks.h"
#include "tests/pathops/Figures.h"
#include "tests/raster/Pictures.h"

namespace {

CZR_String Scan(const CZR_VyrnObject& code, Point inches) {
  ExpectBounds(&code, {0, 0, inches.x * 96, inches.y * 96}, 1e-6);
  const CZR_Path file = TestFile("code.png");
  Shot(code, {-30, -30, inches.x * 96 + 30, inches.y * 96 + 30}, 2).SavePng(file);
  const auto read =
      ZR_RunProgram({"zbarimg", "-q", "--raw", "--nodbus", "-Supca.enable", "-Supce.enable", file.GetPath()},
                    std::chrono::seconds(60));
  return read ? CZR_String(ZR_Trim(read->output)) : "no scanner";
}

TEST(QrCode, EveryKindIsReadBack) {
  const CZR_VyrnQRContact card{"Jörg",  "Müller", "Dr", "A;B",   "12", "34",  "j@x.de",
                               "Weg 1", "Köln",   "NW", "50667", "DE", "x.de"};
  const struct {
    const char *first, *second, *read;
  } kinds[] = {
      {"", "", "BIZCARD:N:Jörg;X:Müller;T:Dr;C:A\\;B;A:Weg 1,Köln,NW 50667;B:12;E:j@x.de;;"},
      {"", "", "MECARD:N:Jörg Müller;TEL:12;ADR:Weg 1,Köln,NW,50667,DE;EMAIL:j@x.de;URL:x.de;;"},
      {"", "",
       "BEGIN:VCARD\nVERSION:3.0\nN:Müller;Jörg;;\nFN:Jörg Müller\nORG:A\\;B\nTITLE:Dr\nTEL;TYPE=WORK,VOICE:12\n"
       "TEL;TYPE=HOME,VOICE:34\nADR;TYPE=WORK,PREF:;;Weg 1;Köln;NW;50667;DE\n"
       "LABEL;TYPE=WORK,PREF:Weg 1\\nKöln\\,NW "
       "50667\\nDE\nEMAIL:j@x.de\nURL:x.de\nREV:2008-04-24T19:52:43Z\nEND:VCARD"},
      {"a@b.c", "Grüß & so", "mailto:a@b.c?body=Gr%C3%BC%C3%9F%20%26%20so"},
      {"50.9", "-6.9", "geo:50.9,-6.9"},
      {"äöü ß", "", "äöü ß"},
      {"0171", "bis später", "sms:0171:bis später"},
      {"+49 1", "", "tel:+49 1"},
      {"bücher.de", "", "http://bücher.de"},
  };
  static_assert(std::size(kinds) == std::size_t(QrKind::Count));
  for (int kind = 0; const auto& [first, second, read] : kinds) {
    const ObjectPtr code = ZR_BuildQrCode({QrKind(kind++), card, first, second, 2}).object;
    EXPECT_EQ(Scan(*code, {2, 2}), read);
    EXPECT_NEAR(AreaOf(code.get()) / (4 * 96 * 96), 0.5, 0.07) << "nothing but its dark modules";
  }
}

TEST(QrCode, LongFieldsEndAtAWholeCharacterOrAreTooMuch) {
  CZR_String umlauts;
  for (int i = 0; i < 300; ++i) umlauts += "ä";
  EXPECT_EQ(ZR_CodeField(umlauts), umlauts.substr(0, 510));
  EXPECT_FALSE(ZR_BuildQrCode({QrKind::VCard, {umlauts, umlauts, umlauts, umlauts}}).object);
  EXPECT_EQ(CZR_VyrnQRCodeData{.first = "HTTPS://a"}.BuildPayload(), "HTTPS://a");
}

TEST(Barcode, EverySymbologyIsReadBackOrSaysWhyNot) {
  using enum Symbology;
  const struct {
    Symbology symbology;
    CZR_String typed, read;
  } cases[] = {
      {Code39, "ZAN-39", "ZAN-39"},
      {Code128, "Zandrel 128", "Zandrel 128"},
      {Ean, "400638133393", "4006381333931"},
      {Ean128, "[01]04006381333931", "0104006381333931"},
      {Upc, "03600029145", "036000291452"},
      {UpcE, "0425261", "04252614"},
      {Ean, "letters", "This kind of bar code cannot hold these characters."},
      {Ean, "4006381333932", "The last digit does not match the others. Leave it out, and it will be worked out."},
      {Code39, std::string(400, 'A'), "That is too long for this kind of bar code."},
  };
  for (const auto& [symbology, typed, read] : cases) {
    const Generated code = ZR_BuildBarcode({symbology, typed, 2.5, 0.75});
    EXPECT_EQ(code.object ? Scan(*code.object, {2.5, 0.75}) : CZR_String(code.problem), read);
  }
}

}  // namespace
