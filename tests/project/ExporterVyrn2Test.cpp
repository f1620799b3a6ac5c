#include <gtest/gtest.h>

#include "core/platform/RunProgram.h"
#include "core/xml/XmlReader.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/style/VyrnStrokePattern.h"
#include "project/ProjectFile.h"
#include "project/VyrnObjectExporterVyrn2.h"
#include "raster/VyrnObjectImage.h"
#include "tests/core/FullDisk.h"
#include "tests/core/Outside.h"
#include "tests/project/Samples.h"
#include "tests/raster/Pictures.h"

namespace {

using Exporter = CZR_VyrnObjectExporterVyrn2;

std::string Hex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) text += ZR_FormatText("%02x", int(byte));
  return text;
}

// What it writes for that input.
std::string OpenSsl(std::vector<CZR_String> arguments, std::string_view input = {}) {
  const CZR_Path in = TestFile("openssl.in"), out = TestFile("openssl.out");
  in.WriteWholeFile(input);
  std::ranges::replace(arguments, CZR_String("IN"), in.GetPath());
  arguments.insert(arguments.begin() + 1, {"-out", out.GetPath()});
  arguments.insert(arguments.begin(), "openssl");
  const auto result = ZR_RunProgram(arguments, std::chrono::seconds(60));
  EXPECT_TRUE(result && result->status == 0) << (result ? result->output : "");
  return ContentOf(out);
}

std::string Derive(const std::string& password, const std::string& salt, unsigned iterations) {
  return OpenSsl({"kdf", "-binary", "-keylen", "32", "-kdfopt", "digest:SHA256", "-kdfopt", "pass:" + password,
                  "-kdfopt", "salt:" + salt, "-kdfopt", "iter:" + std::to_string(iterations), "PBKDF2"});
}

std::string Decipher(CZR_XmlElement data) {
  const CZR_XmlElement page = *data.GetChildren().begin(), layers = *++data.GetChildren().begin();
  const auto text = [](CZR_XmlElement element, const char* name) {
    return std::string(element.GetAttribute(name).GetText());
  };
  const std::string x = text(page, "x"), f = text(data, "mat_f");
  const std::string first = Derive(x + text(page, "y"), f + text(page, "i"), Exporter::kFirstIterations);
  const std::string digest = OpenSsl({"dgst", "-sha256", "-binary", "IN"}, first);
  const std::string key = Derive(digest.c_str(), x + f, Exporter::kSecondIterations);
  const std::string sealed(ZR_AsText(layers.GetAttribute("d2").GetBase64()));
  const std::string padded =
      OpenSsl({"enc", "-d", "-aes-256-ctr", "-K", Hex(key), "-iv", Hex(sealed.substr(0, 16)), "-in", "IN"},
              sealed.substr(16, sealed.size() - 48));
  const std::size_t size = layers.GetAttribute("d1").GetULong();
  EXPECT_EQ(padded.size(), size + size % 256);
  return padded.substr(0, size);
}

CZR_VyrnObject& AddBox(CZR_VyrnObject& parent, const CZR_DoubleRect& box) {
  CZR_VyrnObject& shape = *parent.AddChild(std::make_unique<CZR_VyrnObjectShape>());
  shape.GetPathList().AddRect(box);
  shape.GetPathList().UpdateBoundsAndNotify();
  return shape;
}

TEST(ExporterVyrn2, HoldsThePageAsItIsSeen) {
  CZR_VyrnDocument document;
  document.displayUnit = 1;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  page.SetName("This & that");
  CZR_VyrnObject& root = page.GetRoot();
  CZR_VyrnObject& group = *root.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject& moved = AddBox(group, {0, 0, 10, 10});
  moved.GetPathList().AddRect({2, 2, 8, 8});
  moved.SetStyle(OutlineStyle::Blackout);
  moved.SetFillColor(CZR_Color(255u));
  ZR_Move(group, 20, 1);  // beyond the mat
  AddBox(root, {100, 100, 200, 200}).SetWeld(true);
  AddBox(root, {150, 150, 250, 250}).SetWeld(true);
  AddBox(root, {300, 0, 400, 100})
      .SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 3}));
  AddBox(root, {0, 0, 9, 9}).SetCutDrawType(CutDrawType::PrintCutCut);
  AddBox(root, {0, 0, 9, 9}).SetVisible(false);
  root.AddChild(std::make_unique<CZR_VyrnObjectImage>());

  const CZR_Path file = TestFile("vyrn2.vyrp2"), plain = TestFile("plain.vyrp2");
  CZR_XmlReader xml;
  ASSERT_TRUE(Exporter().Export(page, file) && xml.ParseFile(file));
  const CZR_XmlElement data = *(*xml.GetRootElement().GetChildren().begin()).GetChildren().begin();
  EXPECT_EQ(data.GetAttribute("mat_units").GetText(), "mm");
  const std::string text = Decipher(data);
  plain.WriteWholeFile(text);
  EXPECT_EQ(ZR_RunProgram({"xmllint", "--noout", plain.GetPath()}, std::chrono::seconds(60)).value().status, 0);

  const std::size_t start = text.find("<pages");
  plain.WriteWholeFile("<xml><zandrel><vyrn2_data>" + text.substr(start, text.find("</xml>") - start) +
                       "</vyrn2_data></zandrel></xml>");
  CZR_VyrnDocument read;
  CZR_VyrnVyrpReader reader;
  ASSERT_TRUE(reader.Read(plain, read));
  EXPECT_EQ(read.GetPage(0)->GetName(), "This & that");
  const auto shapes = read.GetPage(0)->GetRoot().GetChildren();
  ASSERT_EQ(shapes.size(), 3u);
  EXPECT_EQ(shapes[0]->GetBounds(), (CZR_DoubleRect{1920, 96, 1930, 106}));
  EXPECT_EQ(shapes[0]->GetPathCount(), 1u);
  EXPECT_EQ(shapes[0]->GetFillColor().value, CZR_Color(255u));
  EXPECT_EQ(shapes[1]->GetBounds(), (CZR_DoubleRect{100, 100, 250, 250}));
  EXPECT_GT(shapes[2]->GetPathCount(), 10u);

  ASSERT_TRUE(reader.Read(file, read));
  EXPECT_GT(reader.GetLeftOut(), 0);  // it does not pass for an empty project
}

TEST(ExporterVyrn2, AFailedWriteIsToldAndLeavesTheOldFile) {
  CZR_VyrnDocument document;
  const CZR_VyrnPage& page = AddFullPage(document);
  const CZR_Path file = TestFile("kept.vyrp2");
  file.WriteWholeFile("old");
  {
    const FullDisk full;
    EXPECT_FALSE(Exporter().Export(page, file));
  }
  EXPECT_EQ(ZR_AsText(*file.ReadWholeFile()), "old");
}

}  // namespace
