// Pictures in the running program: in, through an effect and undo, into a project, and out.
#include <gmock/gmock.h>

#include <QClipboard>
#include <QImage>

#include "app/VyrnWorkspaceDialog.h"
#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/undo/UndoManager.h"
#include "generators/VyrnPatternFill.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "raster/dialogs/ExportOptionsDialogs.h"
#include "raster/filters/Tone.h"
#include "tests/core/FullDisk.h"
#include "tests/every/Program.h"
#include "tests/raster/Pictures.h"

namespace {

using testing::HasSubstr;

class Pictures : public testing::Test {
 protected:
  Pictures() {
    WritePhoto("photo.tif");
    program.CloseAll();
    Do("command new; open ~/photo.tif");
  }
  ~Pictures() override {
    ZR_Settings<FileSettings>().embed_image_vyrp = ZR_Settings<ViewSettings>().fill_closed_only = true;
    ZR_KeepExportOptions({});
    for (const char* const name : {"out.png", "out.svg"}) Home(name).DeleteFile();
  }

  static CZR_Path Home(std::string_view name) { return CZR_Path().SetInFolder(name, CZR_Path(std::getenv("HOME"))); }
  void WritePhoto(std::string_view name) const {
    Home(name).WriteWholeFile(ZR_AsText(*ZR_EncodeImage(photo, ImageFormat::Tiff)));
  }
  // What is printed beyond the answered dialogs: messages and faults.
  std::string Do(CZR_String lines) {
    lines.ReplaceAll("; ", "\n");
    std::string printed;
    for (const CZR_String& line : CZR_String(program.Run(lines)).Split("\n"))
      if (!line.starts_with("dialog ")) printed += line + "\n";
    return printed;
  }
  CZR_VyrnObjectImage& Image(std::size_t index = 0) {
    return *ZR_AsImage(*program.GetWindow().GetCurrentPage()->GetRoot().GetChild(index));
  }
  bool Shows(const CZR_Image& pixels, std::size_t index = 0) {
    return Difference(Image(index).LoadImageFile().value_or(CZR_Image()), pixels) == 0;
  }

  Program& program = Program::Get();
  const CZR_Image photo = Quarters(72, 36, true);
};

}  // namespace

TEST_F(Pictures, ThoseThatStateNoSizeAreMadeToFitTheMat) {
  CZR_Image wide = Quarters(1800, 90, true);
  for (const long resolution : {0, 72, 96, 120}) {
    wide.m_nDpiX = wide.m_nDpiY = resolution;
    Home("wide.tif").WriteWholeFile(ZR_AsText(*ZR_EncodeImage(wide, ImageFormat::Tiff)));
    EXPECT_EQ(Do("command new; open ~/wide.tif"), "");
    EXPECT_NEAR(Image().GetWidth(), resolution == 120 ? 15 : 11.9, 0.1) << resolution;
  }
}

TEST_F(Pictures, AnEffectIsUndoneAlsoWhenItsObjectWasDeleted) {
  EXPECT_EQ(Do("set slBr 50; click bUpd; answer not!; command mIbr"), "");
  EXPECT_TRUE(Shows(photo));
  EXPECT_EQ(Do("set eBri -40; set slCn 20; answer ok; command mIbr"), "");
  EXPECT_TRUE(Shows(ZR_Brightness(photo, -40, 20)));
  EXPECT_EQ(Image().GetSize(), (Point{1, 0.5}));
  EXPECT_EQ(Do("command sall; command mLyd; command undV; command undV"), "");
  EXPECT_TRUE(Shows(photo));
  EXPECT_EQ(Do("command redV"), "");
  EXPECT_TRUE(Shows(ZR_Brightness(photo, -40, 20)));
}

TEST_F(Pictures, MissingFilesAreAskedForOnceEach) {
  ZR_Settings<FileSettings>().embed_image_vyrp = false;
  WritePhoto("second.tif");
  WritePhoto("third.tif");
  Do("open ~/second.tif; open ~/third.tif; open ~/photo.tif");
  ZR_Rotate(Image(3), 30);
  const CZR_DoubleRect place = Image(3).GetBounds();
  Do("save ~/linked.vyrp5");
  for (std::size_t i = 0; i < 4; ++i) {
    Image(i).GetSource().file.DeleteFile();
    Image(i).GetPicture()->GetFile().DeleteFile();
  }
  program.CloseAll();
  WritePhoto("found.tif");
  EXPECT_EQ(Do("answer bRep; set file ~/found.tif; answer ok; answer bIgA; open ~/linked.vyrp5"), "");
  EXPECT_TRUE(Shows(photo, 0) && Shows(photo, 3) && Image(1).IsMissing() && Image(2).IsMissing());
  EXPECT_NEAR(Image(3).GetBounds().bottom, place.bottom, 0.01);
  EXPECT_TRUE(program.GetWindow().GetDocument()->GetUndoManager().HasUnsavedChanges());
}

TEST_F(Pictures, APastedOneIsEmbeddedEvenWhenOthersAreLinked) {
  ZR_Settings<FileSettings>().embed_image_vyrp = false;
  QImage copied(3, 1, QImage::Format_RGB32);
  copied.fill(Qt::blue);
  QApplication::clipboard()->setImage(copied);
  QApplication::processEvents();
  EXPECT_EQ(Do("command past; save ~/pasted.vyrp5; command clos; open ~/pasted.vyrp5"), "");
  EXPECT_EQ(Image(0).GetSource().file, Home("photo.tif"));
  EXPECT_TRUE(Image(1).GetSource().file.IsEmpty());
  EXPECT_EQ(Image(1).LoadImageFile().value().GetPixel(2, 0), 0xFFFF0000);
}

TEST_F(Pictures, WhatIsNoPictureIsTold) {
  Home("letter.png").WriteWholeFile("Dear reader,");
  const std::string before = Do("report");
  EXPECT_THAT(Do("open ~/letter.png"), HasSubstr("cannot be read"));
  EXPECT_EQ(Do("report"), before);
}

TEST_F(Pictures, AnExportGoesByItsWindow) {
  const std::string start = "set file ~/out.png; answer ok; ";
  ZR_Settings<ViewSettings>().use_mat_bg_color = true;
  program.GetWindow().GetCurrentPage()->SetColor(CZR_Color(0x203040));
  EXPECT_EQ(Do(start + "answer ok; command mExp"), "");
  EXPECT_EQ(ZR_LoadImage(Home("out.png")).value().GetPixel(0, 0), 0xFF203040) << "white letters would be lost on white";
  Home("out.png").DeleteFile();
  EXPECT_EQ(Do(start + "set mDpi 5; set mBgt 1; click cCrp; set eBrx 0.5; answer ok; command mExp"), "");
  const CZR_Image image = ZR_LoadImage(Home("out.png")).value();
  EXPECT_EQ(image.GetRect(), (CZR_Rect{0, 0, 600, 150}));
  EXPECT_EQ(image.GetAlphaAt(0, 0), 0);
  Home("out.png").DeleteFile();
  EXPECT_THAT(Do(start + "set eBrx 60; answer ok; command mExp"), HasSubstr("36300 x 150 pixels"));
  EXPECT_FALSE(Home("out.png").FileExists());
}

TEST_F(Pictures, AFullDiskCostsNoPixelsAndNoOldFile) {
  Home("out.png").WriteWholeFile("old");
  Home("out.svg").WriteWholeFile("old");
  const FullDisk disk;
  Do("open ~/photo.tif; set eBri -40; answer ok; command mIbr; command undV");
  EXPECT_TRUE(Shows(photo, 1));
  for (const std::string name : {"out.png", "out.svg"}) {
    EXPECT_THAT(Do("export ~/" + name), HasSubstr("message"));
    EXPECT_EQ(ZR_AsText(Home(name).ReadWholeFile().value()), "old");
  }
}

TEST_F(Pictures, MirroredOnesPalePatternsAndOpenPathsLookAlikeInSvgAndPng) {
  Home("shapes.svg").WriteWholeFile("<svg><rect width='72' height='72'/><path d='M72 0h72v72' fill='blue'/></svg>");
  Do("command mOth; open ~/shapes.svg");
  CZR_VyrnObject& shapes = *program.GetWindow().GetCurrentPage()->GetRoot().GetChild(1);
  shapes.SetPosition(0, 1);
  Image().SetPosition(0, 0);
  shapes.GetChild(0)->SetFillType(FillType::Pattern);
  shapes.GetChild(0)->SetPatternFill(CZR_VyrnPatternFill::FromPicture(Image().GetPicture(), {}));
  shapes.GetChild(0)->SetFillAlpha(0.5);
  ZR_Settings<ViewSettings>().fill_closed_only = false;
  EXPECT_EQ(Do("export ~/out.png; export ~/out.svg"), "");
  ASSERT_EQ(std::system("rsvg-convert -d 72 -p 72 -b white -o ~/rendered.png ~/out.svg"), 0);
  const std::pair<CZR_Point<long>, ZR_RGBA> spots[] = {
      {{18, 9}, {0, 255, 0, 255}}, {{18, 90}, {255, 127, 127, 255}}, {{130, 90}, {0, 0, 255, 255}}};
  for (const char* const name : {"out.png", "rendered.png"}) {
    const CZR_Image image = ZR_DecodePng(Home(name).ReadWholeFile().value()).value();
    for (const auto& [at, color] : spots) {
      const ZR_RGBA seen(image.GetPixel(at.x, at.y).value());
      EXPECT_LE(std::abs(seen.red - color.red) + std::abs(seen.green - color.green) + std::abs(seen.blue - color.blue),
                3)
          << name << " at " << at.x << ", " << at.y;
    }
  }
}

TEST_F(Pictures, DesignSpaceHoldsTheResolutionOfAnSvg) {
  const std::string start = "set file ~/out.svg; answer ok; ";
  EXPECT_EQ(Do(start + "set mDpi 3; answer ok; command mExp"), "");
  EXPECT_EQ(ZR_Settings<FileSettings>().export_dpi, 150);
  EXPECT_THAT(ZR_AsText(Home("out.svg").ReadWholeFile().value()), HasSubstr("vyrn:dpi=\"150\""));
  Home("out.svg").DeleteFile();
  EXPECT_EQ(Do(start + "click cDsp; answer not!; command mExp"), "");
  EXPECT_FALSE(ZR_Settings<FileSettings>().export_svg_ds);
  EXPECT_EQ(Do(start + "click cDsp; click cDsp; answer ok; command mExp"), "");
  EXPECT_EQ(ZR_Settings<FileSettings>().export_dpi, 72);
}

TEST_F(Pictures, APdfHasTheSpotColorWhenItsWindowSaysSo) {
  Do("tool 21; press 1 1; drag 2 2; release 2 2; tool 0");
  for (const bool isTicked : {true, false}) {  // the window remembers
    EXPECT_EQ(Do("set file ~/out.pdf; answer ok; click cCtc; answer ok; command mExp"), "");
    EXPECT_EQ(ZR_AsText(Home("out.pdf").ReadWholeFile().value()).find("/CutContour") != std::string::npos, isTicked);
    Home("out.pdf").DeleteFile();
  }
}
