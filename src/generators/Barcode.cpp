#include "generators/Barcode.h"

#include <zint.h>

#include "document/objects/VyrnObject.h"
#include "generators/QrCode.h"
#include "pathops/Inputs.h"

namespace Text {
constexpr TextId kTooLong{23003}, kInvalidData{23004}, kInvalidCheck{23005}, kInvalidOption{23006};
constexpr TextId kEncodingProblem{23007}, kNoCode{23008};
}  // namespace Text

namespace {

constexpr int kSymbologies[] = {BARCODE_CODE39,  BARCODE_CODE128, BARCODE_EANX,
                                BARCODE_GS1_128, BARCODE_UPCA,    BARCODE_UPCE};

TextId ProblemOf(int status) {
  constexpr std::pair<int, TextId> kProblems[] = {{ZINT_ERROR_TOO_LONG, Text::kTooLong},
                                                  {ZINT_ERROR_INVALID_DATA, Text::kInvalidData},
                                                  {ZINT_ERROR_INVALID_CHECK, Text::kInvalidCheck},
                                                  {ZINT_ERROR_INVALID_OPTION, Text::kInvalidOption},
                                                  {ZINT_ERROR_ENCODING_PROBLEM, Text::kEncodingProblem}};
  for (const auto& [known, text] : kProblems)
    if (known == status) return text;
  return Text::kNoCode;
}

}  // namespace

Generated ZR_BuildBarcode(const CZR_VyrnBarCodeSettings& settings) {
  const std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)> symbol(ZBarcode_Create(), ZBarcode_Delete);
  if (!symbol) return Text::kNoCode;
  const auto chosen = std::size_t(settings.symbology);
  symbol->symbology = chosen < std::size(kSymbologies) ? kSymbologies[chosen] : BARCODE_CODE128;
  symbol->input_mode = UNICODE_MODE;
  symbol->show_hrt = 0;  // no readable text below the bars
  symbol->scale = 0.5;   // a unit a module
  CZR_String text = ZR_CodeField(settings.text);
  constexpr int kNotTurned = 0;
  const int status = ZBarcode_Encode_and_Buffer_Vector(symbol.get(), reinterpret_cast<unsigned char*>(text.data()),
                                                       int(text.size()), kNotTurned);
  if (status >= ZINT_ERROR || !symbol->vector) return ProblemOf(status);

  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  for (const zint_vector_rect* bar = symbol->vector->rectangles; bar; bar = bar->next)
    group->AddChild(ZR_NewShape())->GetPathList().AddRect({bar->x, bar->y, bar->x + bar->width, bar->y + bar->height});
  group->SetName("barcode");
  group->SetFillColor(CZR_Color(StandardColor::Black));
  group->SetStrokeColor(CZR_Color(StandardColor::Black));
  group->SetStrokeType(StrokeType::None);
  group->UpdateTransform();
  CZR_Matrix fit = CZR_Matrix::Translation(-group->GetBounds().left, -group->GetBounds().top);
  // GetWidth and GetHeight give inches, as the settings have them.
  fit.Scale(settings.width / group->GetWidth(), settings.height / group->GetHeight());
  group->ApplyMatrix(fit, TransformFlags::Bake);
  return group;
}
