#include <zlib.h>

#include "core/threads/Job.h"
#include "tests/core/Impatient.h"
#include "tests/formats/svg/Drawings.h"

namespace {

const std::string kLine = "<line x2='9'/>";

std::string Repeated(std::string_view text, int times) {
  std::string all;
  while (times-- > 0) all += text;
  return all;
}

// Each level is made from the one below it: {0} and {1} are their numbers.
std::string Levels(std::string_view level, int count) {
  std::string all;
  for (int i = 1; i <= count; ++i) all += fmt::format(fmt::runtime(level), i, i - 1);
  return all;
}

std::string Packed(std::string text, int flush = Z_FINISH) {
  z_stream stream{};
  deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, MAX_WBITS + 16, 8, Z_DEFAULT_STRATEGY);
  std::string packed(text.size() + 100, 0);
  stream.next_in = reinterpret_cast<Bytef*>(text.data());
  stream.avail_in = text.size();
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = packed.size();
  deflate(&stream, flush);
  deflateEnd(&stream);
  return packed.substr(0, stream.total_out);
}

std::string GzipBomb() {
  const std::string start = Packed(std::string(1 << 20, ' '), Z_FULL_FLUSH);
  constexpr int kHeader = 10;
  return start + Repeated(start.substr(kHeader), 100);
}

}  // namespace

TEST(SvgBadInput, GivesAMessageOrASensibleDrawing) {
  struct Case {
    const char* name;
    std::string text;
    std::size_t shapes;
    TextId problem{};
    long texts = 0, others = 0;
  };
  const Case cases[] = {
      {"empty", "", 0, Text::kFileDamaged},
      {"another kind of XML", "<html>" + Svg(kLine) + "</html>", 0, Text::kNothingToImport},
      {"cut off", "<svg>" + kLine + "<g>" + kLine + "<li", 2, Text::kFileDamaged},
      {"packed", Packed(Svg(kLine)), 1},
      {"packed and cut off", Packed(Svg(kLine), Z_SYNC_FLUSH), 1, Text::kFileDamaged},
      {"undeclared entity", Svg(kLine, "xmlns:i='&ns_ai;'"), 1},
      {"external entity", "<!DOCTYPE svg [<!ENTITY x SYSTEM '/dev/zero'>]>" + Svg("&x;" + kLine), 1},
      {"code page", "<?xml version='1.0' encoding='windows-1252'?>" + Svg(kLine, "id='\xe9'"), 1},
      {"text alone", Svg("<text>a<tspan>b</tspan></text>"), 0, Text::kNothingToImport, 1},
      {"filter and marker",
       Svg("<path d='M0 0h9' filter='url(#f)'/><path d='M0 0h9' marker-end='url(#m)'/>"),
       2,
       {},
       0,
       2},
      {"far away", Svg(kLine + "<path d='M0 0h1e300'/><circle r='1e300' transform='scale(1e300)'/>"), 1, {}, 0, 2},
      {"gzip bomb", GzipBomb(), 0, Text::kTooComplex},
      {"entity bomb",
       "<!DOCTYPE svg [<!ENTITY e0 'ha'>" + Levels("<!ENTITY e{0} '&e{1};&e{1};&e{1};&e{1};'>", 30) + "]>" +
           Svg(kLine, "id='&e30;'"),
       0, Text::kTooComplex},
      {"doubling",
       Svg("<defs><line id='u0' x2='9'/>" + Levels("<g id='u{0}'><use href='#u{1}'/><use href='#u{1}'/></g>", 60) +
           "</defs><use href='#u60'/>"),
       0, Text::kTooComplex},
      {"a long rule, often",
       Svg("<style>.a{" + Repeated("x:y;", 50'000) + "}</style><line x2='9' class='" + Repeated("a ", 50'000) + "'/>"),
       0, Text::kTooComplex},
      {"deep", Svg(kLine + Repeated("<g>", 100'000) + kLine + Repeated("</g>", 100'000)), 1, Text::kTooDeep},
      {"many drawings around a long line",
       Svg(Repeated("<svg width='9' height='9'>", 190) + "<path d='M0 0" + Repeated("h9v9", 50'000) + "'/>" +
           Repeated("</svg>", 190)),
       0, Text::kTooComplex},
      {"cycles",
       Svg("<clipPath id='c' clip-path='url(#c)'><circle r='9' clip-path='url(#c)'/></clipPath>"
           "<mask id='m'><circle r='9' mask='url(#m)'/></mask>"
           "<pattern id='p' href='#q'/><pattern id='q' href='#p' width='1' height='1'><circle r='99' "
           "fill='url(#p)'/></pattern>"
           "<circle r='9' clip-path='url(#c)' mask='url(#m)' fill='url(#p)'/>"),
       4},
      {"four bytes of a picture", Svg(kLine + "<image href='data:image/png;base64,iVBORw=='/>"), 1, {}, 0, 1},
      {"fine pattern",
       Svg("<pattern id='p' width='.001' height='.001'><circle r='.001'/></pattern><circle r='999' fill='url(#p)'/>"),
       1,
       {},
       0,
       1},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    CZR_VyrnObjectImporterSvg importer;
    EXPECT_EQ(Leaves(importer.ImportData(each.text, ImportFlags::None)).size(), each.shapes);
    EXPECT_EQ(importer.m_report.problem, each.problem);
    EXPECT_EQ(importer.m_report.texts, each.texts);
    EXPECT_EQ(importer.m_report.others, each.others);
  }
}

TEST(SvgBadInput, CancelEndsTheReadingAndTheWalk) {
  for (const long patience : {1, 500}) {
    Impatient progress(patience);
    CZR_VyrnObjectImporterSvg importer;
    importer.m_progress = &progress;
    EXPECT_FALSE(importer.ImportData(Svg(Repeated(kLine, 10'000)), ImportFlags::None));
    EXPECT_LT(progress.asked, patience + 10);
  }
}
