// Rhinestones, lattices, line fills and patterns in files and in undo.
#include "core/codec/Base64.h"
#include "document/objects/VyrnPierceSettings.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/VyrnPatternFill.h"
#include "generators/stones/VyrnObjectRhinestone.h"
#include "project/ProjectFile.h"
#include "project/elements/ObjectTree.h"
#include "tests/effects/Shapes.h"
#include "tests/generators/Looks.h"
#include "tests/raster/Pictures.h"

namespace {

// A project with one box, which has these elements.
struct Opened {
  explicit Opened(const std::string& elements, const std::string& name = "shape", const std::string& version = "5") {
    EffectPage page;
    page.Select(MakeBox({96, 96, 288, 192}));
    CZR_Path file = TestFile("effects.vyrp5");
    CZR_VyrnVyrpWriter().Write(file, page.document, WriteFlags::NoPreview);
    CZR_String text(ZR_AsText(*file.ReadWholeFile()));
    text.ReplaceAll("</shape>", elements + "</" + name + ">");
    text.ReplaceAll("<shape ", "<" + name + " ");
    file.SetExtension("vyrp" + version).WriteWholeFile(text);
    EXPECT_TRUE(reader.Read(file, document));
  }
  CZR_VyrnObject& Get() { return *document.GetCurrentPage()->GetRoot().GetChild(0); }

  CZR_VyrnVyrpReader reader;
  CZR_VyrnDocument document;
};

std::string Written(const CZR_VyrnObject& object, Format format, void (*write)(const CZR_VyrnObject&, FieldWriter&)) {
  CZR_XmlWriterMemory writer;
  FieldWriter fields(writer, format);
  write(object, fields);
  return writer.GetText();
}

TEST(EffectElements, AreWrittenAsTheyWereRead) {
  const char* const elements[] = {
      R"(<rhinestone name="Stone Sq.svg" sizemm="2.8" spacingmm="1" aa="false" fill="true" />)",
      R"(<rhinestone name="x" sizemm="3" spacingmm="0" aa="true" fill="false" aast="p" aat="20" fill_pat="ry" org="br" />)",
      R"(<lattice line="h" w="0.2" g="0.1" a="10" r="20" i="true" />)",
      R"(<linefill s="0.1" a="30" h="1" k="true" d="false" />)",
      R"(<linefill s="0.1" a="0" h="0" k="false" d="true" t="c" />)",
      R"(<linefill s="0.1" a="9" h="0" k="false" d="true" t="r" or="bl" orx="0.5" ory="-0.5" />)",
      R"(<linefill s="0.1" a="95" h="0" k="false" d="true" t="fl" fds="0.1" fdl="0.2" />)",
      R"(<linefill s="0.1" a="0" h="0" k="false" d="true" t="fr" fda="50" fdl="2" />)",
  };
  for (const std::string element : elements) {
    Opened opened(element);
    EXPECT_EQ(opened.reader.GetLeftOut(), 0) << element;
    EXPECT_TRUE(opened.Get().GetEffectObject()) << element;
    EXPECT_EQ(Written(opened.Get(), Format::V5, ZR_WriteObjectRecords), element + "\n");
  }
}

TEST(EffectElements, WhatMakesNoSenseIsLeftOutAndTold) {
  const std::string picture =
      "<pattern_fill img_data=\"" + ZR_Base64Encode(ZR_AsText(*Quarters(4, 4).EncodePng())) + "\" ";
  const std::string elements[] = {
      R"(<rhinestone sizemm="0" spacingmm="0" />)",
      R"(<rhinestone sizemm="1e-9" />)",
      R"(<rhinestone sizemm="0.002" spacingmm="0" fill="true" />)",
      R"(<rhinestone spacingmm="1e300" aa="true" />)",
      R"(<lattice w="0" g="0" />)",
      R"(<lattice w="0.001" g="1e-9" />)",
      R"(<lattice a="1e300" />)",
      R"(<linefill s="0" />)",
      R"(<linefill s="1e-9" t="c" />)",
      R"(<linefill h="99999999999" />)",
      R"(<linefill a="1e300" />)",
      R"(<linefill a="1e-9" t="r" />)",
      R"(<linefill t="fr" fds="0.001" fda="0" fdl="1000" />)",
      R"(<pattern_fill />)",
      R"(<pattern_fill img_data="AAAA" img_src2="/dev/zero" />)",
      picture + R"(width="0" />)",
      picture + R"(rotate="1e300" />)",
  };
  for (const std::string& element : elements) {
    Opened opened(element);
    EXPECT_EQ(opened.reader.GetLeftOut(), 1) << element;
    EXPECT_EQ(Written(opened.Get(), Format::V5, ZR_WriteObjectRecords), "") << element;
    EXPECT_EQ(opened.Get().GetFillType().value, FillType::Color) << element;
  }
}

TEST(EffectElements, APageHasSoManyHoles) {
  CZR_VyrnDocument document, opened;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  for (int i = 0; i < 50; ++i)
    page.AddObject(MakeBox({0, 0, 576, 576}))
        ->SetOwn(Attributes::Effect, std::make_shared<CZR_VyrnPierceSettings>(0.001));
  const CZR_Path file = TestFile("holes.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(file, document, WriteFlags::NoPreview));
  CZR_VyrnVyrpReader reader;
  ASSERT_TRUE(reader.Read(file, opened));
  EXPECT_EQ(reader.GetLeftOut(), 9);  // of 24,000 holes each
}

TEST(EffectElements, APatternsFilesAreOnlyRead) {
  const CZR_Path file = TestFile("precious.png");
  Quarters(4, 4).SavePng(file);
  const std::string named = "\"" + file.GetPath() + "\"";
  for (const std::string& attributes : {"img_src_tmp=" + named + " thumb_src=" + named, "img_src=" + named,
                                        std::string(R"(img_src="" img_w="1" img_h="1" img_d="24" img_data="/wAA")")}) {
    Opened opened("<pattern_fill " + attributes + " offset_type=\"ROW\" />");
    EXPECT_EQ(CZR_VyrnPatternFill::Of(opened.Get())->GetLayout().offsetKind, PatternOffset::Rows);
    opened.Get().SetFillType(FillType::Pattern);
    EXPECT_EQ(ColorAt(Shot(opened.Get(), opened.Get().GetBounds()), 10, 10), 0x0000FF) << attributes;
  }
  EXPECT_TRUE(file.FileExists());
}

TEST(EffectElements, AFinishedTemplateKeepsItsStones) {
  for (const std::string name : {R"(name="Stone Sq.svg")", ""}) {  // without a name, it has the usual stones
    Opened opened("<rhinestone " + name + R"( sizemm="5" />)", "shape_rhinestone", "6");
    ASSERT_EQ(opened.Get().GetKind(), ObjectKind::Stones);
    opened.Get().SetFillColor(CZR_Color(0x00FF00u));
    EXPECT_FALSE(opened.Get().GetEffectObject());
    EXPECT_EQ(opened.Get().GetPathCount(), 1);
    for (const Format format : {Format::Exact, Format::V5}) {
      SCOPED_TRACE(name + std::to_string(int(format)));
      CZR_XmlReader xml;
      ASSERT_TRUE(xml.ParseMemory(Written(opened.Get(), format, ZR_WriteObject)));
      CZR_VyrnVyrpState state(format);
      const ObjectPtr again = ZR_ReadObject(xml.GetRootElement(), state);
      again->UpdateTransform();
      EXPECT_EQ(Difference(Shot(*again, {0, 0, 300, 200}), Shot(opened.Get(), {0, 0, 300, 200})), 0);
    }
  }
}

}  // namespace
