#include "formats/pdf/PDFParser.h"

#include "document/style/VyrnStrokePattern.h"
#include "formats/pdf/PdfFilters.h"
#include "formats/pdf/PdfImage.h"
#include "formats/pdf/PdfOperators.h"
#include "formats/pdf/PdfShading.h"
#include "geometry/PageUnits.h"

namespace pdf {

using Parser = CZR_PDFParser;
using enum PaintedPage::ClipKind;

namespace {

constexpr std::size_t kMostOperands = 64, kMostSaved = 10'000, kDeepestForm = 40;
constexpr std::size_t kResourceSteps = 64, kFormSteps = 512, kStopSteps = 32;
constexpr double kMostTiles = 10'000;  // of one fill

std::optional<CZR_DoubleRect> ReadBox(const Object& array) {
  const std::vector<double> n = array.GetNumbers();
  if (n.size() != 4) return std::nullopt;
  return CZR_DoubleRect{std::min(n[0], n[2]), std::min(n[1], n[3]), std::max(n[0], n[2]), std::max(n[1], n[3])};
}

CZR_DoubleRect GetBox(const PaintedPath& path, const CZR_Matrix& matrix) {
  CZR_DoubleRect box{HUGE_VAL, HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
  for (const PaintedPath::Node& node : path.GetNodes()) box.Include(matrix.TransformPoint(node.at));
  return box;
}

// The numbers of the cells that reach into an area, along one axis.
struct TileRange {
  TileRange(Interval area, Interval cell, double tileStep)
      : step(std::abs(tileStep)),
        first(std::floor((area.from - cell.to) / step) + 1),
        count(std::ceil((area.to - cell.from) / step) - first) {}
  double GetOffset(int tile) const { return (first + tile) * step; }

  double step, first, count;
};

}  // namespace

Parser::CZR_PDFParser(std::size_t fileSize, ImportFlags flags, std::function<bool()> isCancelled)
    : m_skipsImages(HasAny(flags, ImportFlags::Preview)), m_budget(fileSize, std::move(isCancelled)) {}

// Its streams are one text: an operator may follow its operands in the next one.
void Parser::RunPage(const Document::Page& which) {
  m_resources.scopes = {which.resources};
  std::string content;
  TextId problem{};
  for (const Object& stream : which.contents.GetElements()) {
    Decoded part = DecodeStream(stream, m_budget);
    if (!m_budget.Hold(part.bytes.size())) return;
    content.empty() ? content = std::move(part.bytes) : content.append("\n").append(part.bytes);
    if (part.isWhole) continue;
    problem = part.isTooLarge ? Text::kTooComplex : Text::kFileDamaged;
    break;
  }
  Run(content);
  Fail(problem);
}

ImportReport Parser::GetReport() const {
  return {m_budget.GetEnd() == Budget::End::Limit ? Text::kTooComplex : m_report.problem, m_report.texts,
          m_report.others + page.GetLeftOut()};
}

void Parser::Fail(TextId problem) {
  if (m_report.problem == TextId{}) m_report.problem = problem;
}

// False: the run is over.
bool Parser::Account(std::size_t steps) {
  constexpr std::size_t kNodeBytes = 100;
  const std::size_t grown = page.GetBytes() - std::exchange(m_accountedBytes, page.GetBytes());
  if (path.GetNodes().size() * kNodeBytes > m_budget.GetFreeBytes()) Fail(Text::kTooComplex);
  return m_budget.Hold(grown) && m_budget.Spend(steps) && m_report.problem == TextId{};
}

void Parser::Run(std::string_view content) {
  Tokenizer tokens(content);
  std::vector<Token> operands;
  std::size_t unread = content.size();
  while (Account(std::exchange(unread, tokens.GetRemaining()) - tokens.GetRemaining())) {
    std::optional<Token> token;
    while (operands.size() < kMostOperands && (token = tokens.Next()) && token->kind != Token::Keyword) {
      operands.push_back(*token);
    }
    if (operands.size() == kMostOperands) {
      operands.erase(operands.begin(), operands.begin() + kMostOperands / 4);
      continue;
    }
    if (!token) break;
    if (token->text == "BI") {
      tokens.SkipInlineImage();
      ++m_report.others;
    } else if (!Execute(token->text, operands)) {
      Fail(Text::kFileDamaged);
    }
    operands.clear();
  }
  if (tokens.IsCutOff()) Fail(Text::kFileDamaged);
}

// What is unknown or lacks operands is passed over. False: it was given something else for a number.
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

void Parser::Save() { m_saved.size() < kMostSaved ? m_saved.push_back(state) : Fail(Text::kTooDeep); }

void Parser::Restore() {
  if (m_saved.size() == m_outerStates) return;
  state = std::move(m_saved.back());
  m_saved.pop_back();
}

// One that is damaged costs only itself.
const std::string& Parser::GetContent(const Object& stream) {
  const auto [known, isNew] = m_contents.try_emplace(stream.GetIdentity());
  if (!isNew) return known->second;
  Decoded content = DecodeStream(stream, m_budget);
  m_budget.Hold(content.bytes.size());
  m_report.others += !content.isWhole;
  return known->second = std::move(content.bytes);
}

// Or a mask, or the cell of a pattern: its own matrix is in the state already.
void Parser::RunForm(const Object& form, CZR_VyrnPdfGState start) {
  if (m_forms.size() == kDeepestForm || std::ranges::count(m_forms, form.GetIdentity())) return void(++m_report.others);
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
  m_forms.push_back(form.GetIdentity());
  m_resources.scopes.push_back(form["Resources"]);

  Run(GetContent(form));

  m_resources.scopes.pop_back();
  m_forms.pop_back();
  m_saved.resize(std::exchange(m_outerStates, outerStates));
  isClipPending = outerClip;
  path = std::move(outerPath);
  state = std::move(start);
}

void Parser::RunXObject(const Token& name) {
  const Object object = m_resources.Find("XObject", name.GetName());
  const std::string_view kind = object["Subtype"].GetName();
  if (kind == "Image") return PlaceImage(object);
  if (kind != "Form") return void(++m_report.others);
  CZR_VyrnPdfGState start = state;
  start.matrix = CZR_Matrix::Multiply(object["Matrix"].GetMatrix(), state.matrix);
  if (object["Group"]) {  // the alpha and the mask that are in force act on all of it, whatever it sets itself
    start.groupAlpha *= state.fill.alpha;
    start.fill.alpha = start.stroke.alpha = 1;
    start.mask = nullptr;
  }
  RunForm(object, std::move(start));
}

void Parser::PlaceImage(const Object& image) {
  if (m_skipsImages) return;
  const auto [known, isNew] = m_pictures.try_emplace({image.GetIdentity(), state.inWhite});
  if (isNew) known->second = ReadImage(image, state.inWhite, m_spaces, m_budget);
  const PicturePtr& picture = known->second;
  if (!picture) return void(++m_report.others);
  const auto toSquare = CZR_Matrix::Affine(1.0 / picture->GetWidth(), 0, 0, -1.0 / picture->GetHeight(), 0, 1);
  page.AddImage(state.place, picture, CZR_Matrix::Multiply(toSquare, state.matrix), GetPaint(state.fill).alpha);
}

void Parser::ApplyExtGState(const Token& name) {
  static constexpr std::string_view kBlendModes[] = {"Normal",    "Multiply",  "Screen",     "Overlay",
                                                     "Darken",    "Lighten",   "ColorDodge", "ColorBurn",
                                                     "HardLight", "SoftLight", "Difference", "Exclusion"};
  const Object settings = m_resources.Find("ExtGState", name.GetName());
  const auto* const mode = std::ranges::find(kBlendModes, settings["BM"].GetName());
  if (mode != std::end(kBlendModes)) state.blendMode = int(mode - kBlendModes);
  state.stroke.alpha = std::clamp(settings["CA"].GetNumber(state.stroke.alpha), 0.0, 1.0);
  state.fill.alpha = std::clamp(settings["ca"].GetNumber(state.fill.alpha), 0.0, 1.0);
  state.lineWidth = settings["LW"].GetNumber(state.lineWidth);
  if (const Object mask = settings["SMask"]) SetSoftMask(mask);
}

// In place of the one before; a name only ends that.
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
  Paint paint = GetPaint(state.fill);
  paint.gradient = ZR_MakeGradient(shading, state.matrix);
  if (!paint.gradient) return void(++m_report.others);
  if (state.inWhite) paint.gradient = nullptr;
  page.FillClip(state.place, paint);
}

// A gradient that is given as a colour becomes the plain one of its middle.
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
  if (const Object gradient = pattern["Shading"]) {
    const Shading& shading = GetShading(gradient);
    if (!shading.function.at) return void(++m_report.others);
    const Rgb rgb = shading.toRgb(shading.function.at(std::midpoint(shading.domain.from, shading.domain.to)));
    ink.color = {rgb.red, rgb.green, rgb.blue};
  }
}

Paint Parser::GetPaint(const Ink& ink) const {
  return {.color = state.inWhite ? CZR_Color(StandardColor::White) : ink.color,
          .alpha = ink.alpha * state.groupAlpha,
          .blendMode = state.blendMode};
}

Paint Parser::GetStroke() {
  constexpr double kThinnest = 0.25, kShortestDash = 1, kLongest = 1e6;
  const double scale = std::sqrt(std::abs(state.matrix.GetDeterminant())) * kUnitsPerPoint;
  const auto toUnits = [&](double length) { return length * scale > 0 ? std::min(length * scale, kLongest) : 0; };
  Paint line = GetPaint(state.stroke);
  line.width = toUnits(state.lineWidth) > 0 ? toUnits(state.lineWidth) : kThinnest;
  if (std::ranges::none_of(state.dashes, toUnits)) return line;
  // With an odd number, dashes and gaps change places the second time.
  const std::size_t given = state.dashes.size();
  CZR_VyrnStrokePattern::Lengths lengths{};
  for (std::size_t i = 0; i < std::min(given % 2 ? 2 * given : given, lengths.size()); ++i) {
    lengths[i] = std::max(toUnits(state.dashes[i % given]), kShortestDash);
  }
  DashPtr& shared = m_dashes[lengths];
  if (!shared) shared = std::make_shared<CZR_VyrnStrokePattern>(lengths, true);
  line.dashes = shared;
  return line;
}

// However many objects are made of one path, it is cut once.
void Parser::PaintPath(FillRule rule, bool strokes) {
  const bool isPainted = rule != FillRule::None || strokes;
  const bool isTiled = rule != FillRule::None && state.fill.tiles && !path.IsEmpty() && FillWithTiles(!strokes);
  const bool fills = rule != FillRule::None && !isTiled;
  if (fills || strokes) {
    Paint fill = GetPaint(state.fill);
    fill.isNonZero = rule == FillRule::NonZero;
    const Paint line = strokes ? GetStroke() : Paint();
    page.Add(state.place, path, fills ? &fill : nullptr, strokes ? &line : nullptr);
  }
  if (std::exchange(isClipPending, false)) state.place = page.Clip(state.place, path, isPainted ? Uncut : Cut);
  path.Clear();
}

// The path clips them. False: they are left out.
bool Parser::FillWithTiles(bool isCut) {
  const Object pattern = state.fill.tiles;
  const CZR_Matrix toPage = CZR_Matrix::Multiply(pattern["Matrix"].GetMatrix(), state.patternMatrix);
  const CZR_DoubleRect area = GetBox(path, toPage.GetInverse());
  const CZR_DoubleRect cell = ReadBox(pattern["BBox"]).value_or(CZR_DoubleRect{});
  const TileRange columns({area.left, area.right}, {cell.left, cell.right}, pattern["XStep"].GetNumber());
  const TileRange rows({area.top, area.bottom}, {cell.top, cell.bottom}, pattern["YStep"].GetNumber());
  if (!(columns.count >= 1 && rows.count >= 1 && columns.count * rows.count <= kMostTiles))
    return ++m_report.others, false;
  const Ink ink{.color = state.fill.color};
  CZR_VyrnPdfGState start{
      .fill = ink, .stroke = ink, .groupAlpha = GetPaint(state.fill).alpha, .inWhite = state.inWhite};
  start.place = page.Clip(state.place, path, isCut ? Cut : Uncut);
  if (start.place == state.place) return false;
  for (int tile = 0; tile < int(columns.count * rows.count) && Account(kResourceSteps); ++tile) {
    const Point offset{columns.GetOffset(tile % int(columns.count)), rows.GetOffset(tile / int(columns.count))};
    start.matrix = CZR_Matrix::Multiply(CZR_Matrix::Translation(offset.x, offset.y), toPage);
    RunForm(pattern, start);
    if (tile == 0 && !PaintedPage::IsPaintedIn(start.place)) return false;  // it shows nothing that is read here
  }
  return true;
}

void Parser::ShowText(const Token& text) {
  if (isTextCounted || state.isTextHidden) return;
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
