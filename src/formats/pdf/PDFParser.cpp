#include "formats/pdf/PDFParser.h"

#include "formats/pdf/PdfFilters.h"
#include "formats/pdf/PdfImage.h"
#include "formats/pdf/PdfOperators.h"
#include "formats/pdf/PdfShading.h"

namespace pdf {

using Parser = CZR_PDFParser;
using enum PaintedPage::ClipKind;

namespace {

constexpr std::size_t kMostOperands = 64, kMostSaved = 10'000, kDeepestForm = 40;
// The work that is counted for using a resource, for running a form, and for each stop of a gradient (Budget::Spend).
constexpr std::size_t kResourceSteps = 64, kFormSteps = 512, kStopSteps = 32;

std::optional<CZR_DoubleRect> ReadBox(const Object& array) {
  const std::vector<double> n = array.GetNumbers();
  if (n.size() != 4) return std::nullopt;
  return CZR_DoubleRect{std::min(n[0], n[2]), std::min(n[1], n[3]), std::max(n[0], n[2]), std::max(n[1], n[3])};
}

// The name of a layer, or of the first of several.
std::string GetName(const Object& layers) {
  constexpr std::size_t kLongest = 200;
  const std::vector<Object> all = layers["OCGs"].GetElements();
  return (all.empty() ? layers : all[0])["Name"].GetText().substr(0, kLongest);
}

// True for what somebody has drawn, written or stamped on the finished page; false for a link.
bool IsSeenComment(const Object& annotation) {
  constexpr unsigned kHidden = 2, kNoView = 32;
  constexpr std::string_view kOthers[] = {"Link", "Popup", "Widget", "Text", "TrapNet", "PrinterMark"};
  return annotation["AP"]["N"] &&
         (unsigned(std::clamp(annotation["F"].GetNumber(), 0.0, 1e6)) & (kHidden | kNoView)) == 0 &&
         std::ranges::count(kOthers, annotation["Subtype"].GetName()) == 0;
}

// True for marks that belong only to the printed sheet, such as crop marks.
bool IsOfPage(const Token& properties) {
  if (properties.kind != Token::Dictionary) return false;
  Tokenizer entries(properties.text);
  for (auto key = entries.Next(); key; key = entries.Next()) {
    const std::optional<Token> value = entries.Next();
    if (key->GetName() == "Type") return value && value->GetName() == "Page";
  }
  return false;
}

}  // namespace

Parser::CZR_PDFParser(std::size_t fileSize, ImportFlags flags, std::function<bool()> isCancelled)
    : m_skipsImages(HasAny(flags, ImportFlags::Preview)), m_budget(fileSize, std::move(isCancelled)) {}

// A page's streams are read as one text: an operator may be in the next stream after its operands.
void Parser::RunPage(const Document& document, std::size_t number) {
  const Document::Page& which = document.GetPages()[number];
  m_hiddenLayers = &document.GetHiddenLayers();
  m_resources.scopes = {which.resources};
  state.matrix = state.patternMatrix =
      CZR_Matrix::Multiply(CZR_Matrix::Scaling(which.unit, which.unit), CZR_Matrix::Rotation(which.rotation));
  if (const std::optional<CZR_DoubleRect> box = ReadBox(which.box)) {
    PaintedPath sheet;
    sheet.AddRect(*box, state.matrix);
    page.SetSheet(ZR_GetBox(sheet, {}));
  }
  std::string content;
  TextId problem{};
  for (const Object& stream : which.contents.GetElements()) {
    Decoded part = DecodeStream(stream, m_budget);
    if (!m_budget.Hold(part.bytes.size())) return;
    if (content.empty())
      content = std::move(part.bytes);
    else
      content.append("\n").append(part.bytes);
    if (part.isWhole) continue;
    problem = part.isTooLarge ? Text::kTooComplex : Text::kFileDamaged;
    break;
  }
  Run(content);
  Fail(problem);
  for (const Object& comment : which.annotations.GetElements()) {
    if (IsSeenComment(comment)) LeaveOut(Text::kComments);
  }
}

ImportReport Parser::GetReport() const {
  return {.problem = m_budget.GetEnd() == Budget::End::Limit ? Text::kTooComplex : m_report.problem,
          .texts = m_report.texts,
          .others = m_report.others + page.GetLeftOut(),
          .hiddenLayers = m_report.hiddenLayers,
          .kinds = m_report.kinds,
          .hadSheet = page.HasLeftOutSheet()};
}

void Parser::LeaveOut(TextId kind) {
  ++m_report.others;
  m_report.kinds.insert(kind);
}

void Parser::Fail(TextId problem) {
  if (m_report.problem == TextId{}) m_report.problem = problem;
}

// Counts work and memory. False: the run must end.
bool Parser::Account(std::size_t steps) {
  constexpr std::size_t kNodeBytes = 100;
  const std::size_t grown = page.GetBytes() - std::exchange(m_accountedBytes, page.GetBytes());
  if (path.GetNodes().size() * kNodeBytes > m_budget.GetFreeBytes()) Fail(Text::kTooComplex);
  return m_budget.Hold(grown) && m_budget.Spend(steps) && m_report.problem == TextId{};
}

// In PDF, an operator comes after its operands.
void Parser::Run(std::string_view content) {
  Tokenizer tokens(content);
  std::vector<Token> operands;
  std::size_t unread = content.size();
  while (true) {
    const std::size_t readSinceLast = std::exchange(unread, tokens.GetRemaining()) - tokens.GetRemaining();
    if (!Account(readSinceLast)) break;
    std::optional<Token> token;
    while (operands.size() < kMostOperands && (token = tokens.Next()) && token->kind != Token::Keyword) {
      operands.push_back(*token);
    }
    if (operands.size() == kMostOperands) {  // an operator takes the last ones, so the first are forgotten
      operands.erase(operands.begin(), operands.begin() + kMostOperands / 4);
      continue;
    }
    if (!token) break;
    if (token->text == "BI") {
      tokens.SkipInlineImage();
      LeaveOut(Text::kPictures);
    } else if (!Execute(token->text, operands)) {
      Fail(Text::kFileDamaged);
    }
    operands.clear();
  }
  if (tokens.IsCutOff()) Fail(Text::kFileDamaged);
}

// Unknown operators, and those that lack operands, are skipped. False: an operand is no number where one is needed.
bool Parser::Execute(std::string_view keyword, std::span<const Token> operands) {
  const Operator* const row = FindOperator(keyword);
  if (!row || operands.size() < row->operands) return true;
  if (row->kind != Operator::All) operands = operands.last(row->operands);
  const auto isNumber = [](const Token& token) { return token.kind == Token::Number; };
  if (row->kind == Operator::Numbers && !std::ranges::all_of(operands, isNumber)) return false;
  if (row->kind != Operator::Numbers) m_budget.Spend(kResourceSteps);
  row->run(*this, operands);
  return true;
}

void Parser::Save() {
  if (m_saved.size() < kMostSaved)
    m_saved.push_back(state);
  else
    Fail(Text::kTooDeep);
}

void Parser::Restore() {
  if (m_saved.size() == m_outerStates) return;
  state = std::move(m_saved.back());
  m_saved.pop_back();
}

// Decodes the content of a stream, once. If it is damaged, the part that could be read is used.
const std::string& Parser::GetContent(const Object& stream) {
  const auto [known, isNew] = m_contents.try_emplace(stream.GetIdentity());
  if (!isNew) return known->second;
  Decoded content = DecodeStream(stream, m_budget);
  m_budget.Hold(content.bytes.size());
  m_report.others += !content.isWhole;
  known->second = std::move(content.bytes);
  return known->second;
}

// Runs a form, a mask or the cell of a pattern, and then restores all that was before. `start` is the state with which
// it begins, and includes the form's own matrix.
void Parser::RunForm(const Object& form, CZR_VyrnPdfGState start) {
  if (m_forms.size() == kDeepestForm || std::ranges::count(m_forms, form.GetIdentity())) {
    ++m_report.others;
    return;
  }
  if (!Account(kFormSteps)) return;
  start.patternMatrix = start.matrix;
  if (const std::optional<CZR_DoubleRect> box = ReadBox(form["BBox"])) {
    PaintedPath frame;
    frame.AddRect(*box, start.matrix);
    start.place = page.Clip(start.place, frame, Frame);
  }
  std::swap(state, start);
  PaintedPath outerPath = std::exchange(path, {});
  const bool outerClip = std::exchange(isClipPending, false);
  const std::size_t outerStates = std::exchange(m_outerStates, m_saved.size());
  std::vector<Section> outerMarked = std::exchange(m_marked, {});
  m_forms.push_back(form.GetIdentity());
  m_resources.scopes.push_back(form["Resources"]);

  Run(GetContent(form));

  m_resources.scopes.pop_back();
  m_forms.pop_back();
  while (!m_marked.empty()) EndMarked();
  m_marked = std::move(outerMarked);
  m_saved.resize(std::exchange(m_outerStates, outerStates));
  isClipPending = outerClip;
  path = std::move(outerPath);
  state = std::move(start);
}

void Parser::RunXObject(const Token& name) {
  const Object object = m_resources.Find("XObject", name.GetName());
  if (IsLeftOut() || IsHidden(object["OC"])) return;
  const std::string_view kind = object["Subtype"].GetName();
  if (kind == "Image") return PlaceImage(object);
  if (kind != "Form") {
    ++m_report.others;
    return;
  }
  CZR_VyrnPdfGState start = state;
  start.matrix = CZR_Matrix::Multiply(object["Matrix"].GetMatrix(), state.matrix);
  if (object["Group"]) {  // the present alpha and mask act on the group as a whole, and inside it anew
    start.groupAlpha *= state.fill.alpha;
    start.fill.alpha = start.stroke.alpha = 1;
    start.mask = nullptr;
  }
  const std::string layer = GetName(object["OC"]), outer = page.GetLayer();
  if (!layer.empty()) page.SetLayer(layer);
  RunForm(object, std::move(start));
  page.SetLayer(outer);
}

void Parser::PlaceImage(const Object& image) {
  if (m_skipsImages) return;
  const bool isStencil = image["ImageMask"].IsTrue();
  const CZR_Color color = isStencil ? GetPaint(state.fill).color : CZR_Color();
  const auto [known, isNew] = m_pictures.try_emplace({image.GetIdentity(), state.inWhite, color.GetPacked()});
  if (isNew) {
    known->second = isStencil ? ReadStencil(image, color, m_budget)
                              : ReadImage(image, state.inWhite, m_spaces, m_budget, m_report.others);
  }
  const PicturePtr& picture = known->second;
  if (!picture) return LeaveOut(Text::kPictures);
  const auto toSquare = CZR_Matrix::Affine(1.0 / picture->GetWidth(), 0, 0, -1.0 / picture->GetHeight(), 0, 1);
  page.AddImage(state.place, picture, CZR_Matrix::Multiply(toSquare, state.matrix), GetPaint(state.fill).alpha);
}

void Parser::ApplyExtGState(const Token& name) {
  // On white paper, these modes show the plain colours.
  constexpr std::string_view kAsPlain[] = {"Normal", "Compatible", "Multiply", "Darken"};
  const Object settings = m_resources.Find("ExtGState", name.GetName());
  if (const std::string_view mode = settings["BM"].GetName(); !mode.empty()) {
    state.blendMode = mode == "Multiply" ? Compositing::Multiply : Compositing::Normal;
    state.blends = std::ranges::count(kAsPlain, mode) == 0;
  }
  state.stroke.alpha = std::clamp(settings["CA"].GetNumber(state.stroke.alpha), 0.0, 1.0);
  state.fill.alpha = std::clamp(settings["ca"].GetNumber(state.fill.alpha), 0.0, 1.0);
  state.line.width = settings["LW"].GetNumber(state.line.width);
  state.line.cap = ReadStyle(settings["LC"].GetNumber(state.line.cap));
  state.line.join = ReadStyle(settings["LJ"].GetNumber(state.line.join));
  state.line.miter = settings["ML"].GetNumber(state.line.miter);
  if (const Object mask = settings["SMask"]) SetSoftMask(mask);
}

// The new mask replaces the last one. If `mask` is a name, there is none afterwards.
void Parser::SetSoftMask(const Object& mask) {
  if (state.mask) state.place = page.LeaveMask(state.place, std::exchange(state.mask, nullptr));
  const std::string_view kind = mask["S"].GetName();
  const Object form = mask["G"];
  if (!form.IsDictionary() || (kind != "Luminosity" && kind != "Alpha")) return;
  const auto [masked, content] = page.Mask(state.place);
  if (!content) return;
  RunForm(form, {.matrix = CZR_Matrix::Multiply(form["Matrix"].GetMatrix(), state.matrix),
                 .inWhite = kind == "Alpha",
                 .place = content});
  state.place = state.mask = masked;
}

const Shading& Parser::GetShading(const Object& shading) {
  const auto [known, isNew] = m_shadings.try_emplace(shading.GetIdentity());
  if (isNew) known->second = ReadShading(shading, m_spaces, m_budget);
  return known->second;
}

void Parser::PaintShading(const Token& name) {
  const Shading& shading = GetShading(m_resources.Find("Shading", name.GetName()));
  if (!m_budget.Spend(kStopSteps * shading.function.breaks.size())) return;
  if (IsLeftOut()) return;
  Paint paint = GetPaint(state.fill);
  paint.gradient = ZR_MakeGradient(shading, state.matrix);
  if (!paint.gradient) return LeaveOut(Text::kGradientsAndPatterns);
  if (state.inWhite) paint.gradient = nullptr;
  page.FillClip(state.place, paint);
}

// Sets the colour of fills or lines. The operands are the colour's components, or the name of a pattern, which the
// components of its colour may precede. Lines have no gradients: they get the colour of the gradient's middle.
void Parser::SetColor(Ink& ink, std::span<const Token> operands) {
  Object pattern;
  if (!operands.empty() && operands.back().kind == Token::Name) {
    pattern = m_resources.Find("Pattern", operands.back().GetName());
    operands = operands.first(operands.size() - 1);
  }
  const std::size_t count = ink.space ? ink.space->components : 0;
  if (operands.size() < count && !pattern) return;
  ColorSpace::Components values{};
  std::ranges::transform(operands.last(std::min(count, operands.size())), values.begin(), &Token::number);
  ink.color = ink.space ? ink.space->ToPaint(std::span(values).first(count)) : CZR_Color();
  ink.tiles = pattern["PatternType"].GetNumber() == 1 ? pattern : Object();
  ink.gradient = nullptr;
  ink.isBare = !pattern && ink.space && !ink.space->ink.empty() && !(values[0] > 0);
  if (const Object gradient = pattern["Shading"]) {
    const Shading& shading = GetShading(gradient);
    if (!shading.function.at) return LeaveOut(Text::kGradientsAndPatterns);
    if (!m_budget.Spend(kStopSteps * shading.function.breaks.size())) return;
    ink.gradient = ZR_MakeGradient(shading, CZR_Matrix::Multiply(pattern["Matrix"].GetMatrix(), state.patternMatrix));
    const Rgb rgb = shading.toRgb(shading.function.at(std::midpoint(shading.domain.from, shading.domain.to)));
    ink.color = {rgb.red, rgb.green, rgb.blue};
  }
}

Paint Parser::GetPaint(const Ink& ink) const {
  return {.color = state.inWhite ? CZR_Color(StandardColor::White) : ink.color,
          .gradient = state.inWhite ? nullptr : ink.gradient,
          .alpha = ink.alpha * state.groupAlpha,
          .blendMode = state.blendMode,
          .ink = ink.space && !ink.isBare ? std::string_view(ink.space->ink) : std::string_view()};
}

Paint Parser::GetStroke() {
  Paint line = GetPaint(state.stroke);
  page.SetLine(line, state.line, state.matrix);
  return line;
}

void Parser::AddPath(FillRule rule, bool strokes) {
  const bool fills = rule != FillRule::None;
  if (!fills && !strokes) return;
  Paint fill = GetPaint(state.fill);
  fill.isNonZero = rule == FillRule::NonZero;
  const Paint line = strokes ? GetStroke() : Paint();
  page.Add(state.place, path, fills ? &fill : nullptr, strokes ? &line : nullptr);
}

// Paints the path, and then clips by it if that was asked for. A path that does both is cut only once, so the clip is
// not cut.
void Parser::PaintPath(FillRule rule, bool strokes) {
  const bool isPainted = rule != FillRule::None || strokes;
  const auto isUnseen = [](const Ink& ink) { return ink.space && ink.space->ink == "None"; };
  const bool isLeftOut = isPainted && IsLeftOut();
  if (isLeftOut || isUnseen(state.fill)) rule = FillRule::None;
  strokes &= !isLeftOut && !isUnseen(state.stroke) && !state.stroke.isBare;
  const bool isTiled = rule != FillRule::None && state.fill.tiles && !path.IsEmpty() && FillWithTiles(!strokes);
  AddPath(isTiled ? FillRule::None : rule, strokes);
  if (isClipPending) state.place = page.Clip(state.place, path, isPainted ? Uncut : Cut, clipsEvenOdd);
  isClipPending = false;
  path.Clear();
}

// Fills the path with the tiles of a pattern. `isCut`: whether the path, which clips the tiles, is cut. False: the
// tiles are left out, and the path gets a plain colour instead.
bool Parser::FillWithTiles(bool isCut) {
  const Object pattern = state.fill.tiles;
  const CZR_Matrix toPage = CZR_Matrix::Multiply(pattern["Matrix"].GetMatrix(), state.patternMatrix);
  const CZR_DoubleRect area = ZR_GetBox(path, toPage.GetInverse());
  const CZR_DoubleRect cell = ReadBox(pattern["BBox"]).value_or(CZR_DoubleRect{});
  const TileRange columns(area.left, area.right, cell.left, cell.right, pattern["XStep"].GetNumber());
  const TileRange rows(area.top, area.bottom, cell.top, cell.bottom, pattern["YStep"].GetNumber());
  if (!(columns.count >= 1 && rows.count >= 1 && columns.count * rows.count <= kMostTiles)) {
    LeaveOut(Text::kGradientsAndPatterns);
    return false;
  }
  const Ink ink{.color = state.fill.color};
  CZR_VyrnPdfGState start{
      .fill = ink, .stroke = ink, .groupAlpha = GetPaint(state.fill).alpha, .inWhite = state.inWhite};
  start.place = page.Clip(state.place, path, isCut ? Cut : Uncut);
  if (start.place == state.place) return false;  // the path cannot clip
  for (int tile = 0; tile < int(columns.count * rows.count) && Account(kResourceSteps); ++tile) {
    const Point offset{columns.GetOffset(tile % int(columns.count)), rows.GetOffset(tile / int(columns.count))};
    start.matrix = CZR_Matrix::Multiply(CZR_Matrix::Translation(offset.x, offset.y), toPage);
    const auto countLeftOut = [this] { return m_report.texts + m_report.others + page.GetLeftOut(); };
    const long before = countLeftOut();
    RunForm(pattern, start);
    if (tile > 0 || PaintedPage::IsPaintedIn(start.place)) continue;
    // Nothing was painted in the first tile, so nothing will be in the others. If it is empty, that is as it should be.
    const bool isEmpty = countLeftOut() == before;
    if (!isEmpty) ++m_report.others;  // beside what is in the tile, the pattern is left out
    return isEmpty;
  }
  return true;
}

// Begins a section of the content. Objects in a layer get its name, and are left out if it is off. Printers' marks are
// not cut.
void Parser::BeginMarked(std::span<const Token> tags) {
  constexpr std::size_t kMost = 10'000;
  if (m_marked.size() == kMost) return Fail(Text::kTooDeep);
  const std::string_view kind = tags[0].kind == Token::Name ? tags[0].text : "";
  const Object layer = tags.size() == 2 && kind == "OC" ? m_resources.Find("Properties", tags[1].GetName()) : Object();
  const bool isHidden = !IsHidden() && IsHidden(layer);
  m_marked.push_back({.isHidden = isHidden, .wereMarks = page.AreMarks(), .outerLayer = page.GetLayer()});
  if (std::string name = GetName(layer); !name.empty()) page.SetLayer(std::move(name));
  if (tags.size() == 2 && kind == "Artifact" && IsOfPage(tags[1])) page.SetMarks(true);
}

void Parser::EndMarked() {
  if (m_marked.empty()) return;
  page.SetLayer(std::move(m_marked.back().outerLayer));
  page.SetMarks(m_marked.back().wereMarks);
  m_marked.pop_back();
}

bool Parser::IsLeftOut() {
  if (IsHidden()) return true;
  if (state.blends) LeaveOut(Text::kBlending);
  return state.blends;
}

// `layers`: one layer, or several with a rule that says when their content is seen.
bool Parser::IsHidden(const Object& layers) {
  if (m_hiddenLayers->empty() || !layers) return false;
  const auto isOff = [this](const Object& layer) { return m_hiddenLayers->contains(layer.GetIdentity()); };
  const std::vector<Object> all = layers["OCGs"].GetElements();
  const auto off = std::ranges::count_if(all, isOff);
  const std::string_view rule = layers["P"].GetName();
  const bool isHidden = all.empty()        ? isOff(layers)
                        : rule == "AllOn"  ? off > 0
                        : rule == "AnyOff" ? off == 0
                        : rule == "AllOff" ? off < std::ssize(all)
                                           : off == std::ssize(all);
  for (const Object& each : all.empty() ? std::vector{layers} : all) {
    if (isHidden && isOff(each)) m_report.hiddenLayers.insert(GetName(each));
  }
  return isHidden;
}

// Texts are not imported. This only finds out whether the user would have seen the text, and counts it once for each
// text object.
void Parser::ShowText(const Token& text) {
  if (isTextCounted || state.isTextHidden || IsHidden()) return;
  const CZR_PDFParser_Font& font = m_fonts.try_emplace(state.font.GetIdentity(), state.font, m_budget).first->second;
  const auto isSeen = [&font](const Token& string) {
    return font.Decode(string.GetBytes()).find_first_not_of(U" \t\r\n\u00A0\u2002\u2003\u3000") != std::u32string::npos;
  };
  isTextCounted = isSeen(text);
  Tokenizer strings(text.kind == Token::Array ? text.text : "");
  for (auto each = strings.Next(); each && !isTextCounted; each = strings.Next()) isTextCounted = isSeen(*each);
  m_report.texts += isTextCounted;
}

}  // namespace pdf
