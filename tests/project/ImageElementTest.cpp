/*
 * Image objects go through whole cycles of project files: a picture is written to disk and placed
 * on a page, the document is saved, files are renamed, deleted or altered, and a second document
 * reads the result. The reader stays beside its document, since it knows how much was left out and
 * which pictures are missing. Scratch files serve for pictures that travel inside the project,
 * folders under the documents for linked ones. Order matters: a working copy has to be gone before
 * the save or the reading that is to do without it.
 */
#include <filesystem>

#include "core/codec/Base64.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "project/ProjectFile.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "tests/raster/Pictures.h"

namespace {

// Opening a file through the second constructor also demands that nothing was left out. Missing
// pictures are counted apart by the reader, so a project with a broken link still passes here.
// Tests that expect something left out start from the default constructor or use a bare reader.
struct Project {
  Project() = default;
  explicit Project(const CZR_Path& file) { EXPECT_TRUE(reader.Read(file, document) && reader.GetLeftOut() == 0); }

  // The first page is made on first use, so an empty Project has no page until something asks for
  // one.
  CZR_VyrnPage& Page() {
    return document.GetPageCount() ? *document.GetPage(0) : document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  }
  // The page owns the image. The reference is good as long as the object stays on the page.
  CZR_VyrnObjectImage& Add(const CZR_Path& file, const CZR_Rect* crop = nullptr) {
    auto image = std::make_unique<CZR_VyrnObjectImage>();
    EXPECT_TRUE(image->LoadFromFile(file, crop));
    image->SetPosition(1, 2);
    return *ZR_AsImage(*Page().AddObject(std::move(image)));
  }
  // The index counts through the whole tree, so pictures inside groups are found too. With too few
  // visible images at() throws, and the test fails instead of reading past the end.
  CZR_VyrnObjectImage& Image(std::size_t index = 0) {
    std::vector<CZR_VyrnObject*> images;
    ZR_CollectVisibleImages(Page().GetRoot(), images);
    return *ZR_AsImage(*images.at(index));
  }
  // Gives the path back so that a save can stand inside the constructor of the Project that reads
  // it.
  CZR_Path Save(const CZR_Path& file, WriteFlags flags = WriteFlags::None) const {
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(file, document, flags | WriteFlags::NoPreview));
    return file;
  }

  CZR_VyrnDocument document;
  CZR_VyrnVyrpReader reader;
};

// The folder is made here, so a caller can write into it at once. Tests of links need such a
// place, because scratch files are not linked.
CZR_Path Lasting(std::string_view folder, std::string_view name) {
  const CZR_Path path = CZR_Path().SetInDocuments(folder);
  path.CreateFolder();
  return CZR_Path().SetInFolder(name, path);
}

CZR_Path WritePhoto(const CZR_Path& file) {
  file.WriteWholeFile(ZR_AsText(*ZR_EncodeImage(Quarters(144, 72), ImageFormat::Jpeg)));
  return file;
}

}  // namespace

TEST(ImageElement, APhotoKeepsItsBytesAndItsPlaceInEachVersion) {
  const CZR_Path photo = WritePhoto(TestFile("photo.jpg"));
  Project first;
  CZR_VyrnObjectImage& image = first.Add(photo);
  // The first image is turned, and its copy goes into a group that is then mirrored. Thus both a
  // rotation and a rotation with a flip have to survive the file.
  ZR_Rotate(image, 30);
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->AddChild(image.Duplicate(DuplicateFlags::Geometry));
  ZR_FlipVertical(*first.Page().AddObject(std::move(group)), 3);
  // The ending is all that differs between the four saves, and it selects the version that is
  // written.
  for (const char* const name : {"a.vyrp2", "a.vyrp3", "a.vyrp4", "a.vyrp5"}) {
    Project second(first.Save(TestFile(name), WriteFlags::LinkImages));  // scratch files are never linked
    EXPECT_EQ(second.Image(0).GetStoredBytes(), photo.ReadWholeFile()) << name;
    EXPECT_TRUE(second.Image(0).GetSource().file.IsEmpty()) << name;
    // The two images are to share one picture after reading, not hold two equal ones.
    EXPECT_EQ(second.Image(0).GetPicture(), second.Image(1).GetPicture()) << name;
    for (const std::size_t i : {0, 1}) {
      // The corner furthest from the origin of the 144 by 72 picture is compared, because an error
      // in scale, rotation or offset would all shift it.
      const Point off = second.Image(i).GetImageMatrix().TransformPoint({144, 72}) -
                        first.Image(i).GetImageMatrix().TransformPoint({144, 72});
      EXPECT_LT(std::hypot(off.x, off.y), 0.01) << name;
    }
  }
}

TEST(ImageElement, LinkedPicturesMoveWithTheirFolderOrAreMissed) {
  Project first;
  // The right half of the photograph, from 72 to 144. The file on disk stays whole, so the crop
  // has to be applied again whenever the link is read.
  const CZR_Rect crop{72, 0, 144, 72};
  first.Add(WritePhoto(Lasting("here", "photo.jpg")), &crop);
  first.Add(Lasting("here", "photo.jpg")).ReplacePicture(Picture::FromImage(Quarters(4, 4)));  // as an effect does
  first.Save(Lasting("here", "linked.vyrp5"), WriteFlags::LinkImages);
  // Project and photograph move together. The old folder is gone afterwards, so the picture can be
  // found only by its place relative to the project.
  std::filesystem::rename(CZR_Path().SetInDocuments("here").GetPath().c_str(),
                          CZR_Path().SetInDocuments("there").GetPath().c_str());
  const CZR_Path file = Lasting("there", "linked.vyrp5"), photo = Lasting("there", "photo.jpg");
  // Ids are kept out of the report, so that two readings of one file can be compared by their
  // content.
  const auto report = [](const Project& project) { return ZR_ReportDocument(project.document, ReportIds::Hidden); };

  Project moved(file);
  EXPECT_EQ(moved.Image().GetSource().file, photo);
  EXPECT_EQ(Difference(*moved.Image().LoadImageFile(), *first.Image().LoadImageFile()), 0);

  photo.DeleteFile();
  // The working copies go as well, so that the next reading cannot be helped by what the first
  // project left on disk.
  for (const std::size_t i : {0, 1}) first.Image(i).GetPicture()->GetFile().DeleteFile();
  Project without(file);
  // One picture is missing and not two: the second image no longer shows the photograph, so its
  // own 4 by 4 pixels were stored in the project.
  EXPECT_EQ(without.reader.GetMissingImages().size(), 1u);
  EXPECT_TRUE(without.Image(0).IsMissing());
  EXPECT_EQ(Difference(*without.Image(1).LoadImageFile(), Quarters(4, 4)), 0);
  // A missing picture costs nothing but its pixels. Place, size and all else that is reported stay
  // as in the complete document.
  EXPECT_EQ(report(without), report(moved));

  // Saving while the photograph is away has to keep the link, or the file that comes back in the
  // next line would not be found.
  without.Save(file);
  WritePhoto(photo);
  EXPECT_FALSE(Project(file).Image().IsMissing());
}

// An effect has changed the photograph since it was printed, and then its file was deleted.
TEST(ImageElement, APictureThatOnlyAPrintedSheetLacksIsNotAskedFor) {
  const CZR_Path photo = WritePhoto(Lasting("printed", "photo.jpg"));
  Project first;
  CZR_VyrnObjectImage& image = first.Add(photo);
  // The page is cloned before the picture is replaced, so the sheet still refers to the photograph
  // while the page itself does not.
  auto sheet = std::make_shared<PrintedSheet>(PrintedSheet{.page = first.Page().Clone(first.document)});
  sheet->page->GetRoot().GetChild(0)->SetId(image.GetId());
  first.Page().printed = sheet;
  image.ReplacePicture(Picture::FromImage(Quarters(4, 4)));
  const CZR_Path file = first.Save(Lasting("printed", "linked.vyrp5"), WriteFlags::LinkImages);
  photo.DeleteFile();

  const Project second(file);
  // The sheet's image is marked as missing, yet the list of missing images stays empty, since
  // nothing on the page itself needs the file.
  EXPECT_TRUE(ZR_AsImage(*second.document.GetPage(0)->printed->page->GetRoot().GetChild(0))->IsMissing());
  EXPECT_TRUE(second.reader.GetMissingImages().empty());
}

TEST(ImageElement, OnlyAProjectOfThisComputerTakesPicturesFromAllOverIt) {
  const CZR_Path photo = WritePhoto(Lasting("private", "photo.jpg"));
  Project first;
  first.Add(photo);
  const CZR_Path own = first.Save(Lasting("mine", "own.vyrp5"), WriteFlags::LinkImages);
  EXPECT_FALSE(Project(own).Image().IsMissing());
  const CZR_Path foreign = Lasting("mine", "foreign.vyrp5");
  // One line break at the end leaves the content as it was, but the bytes are no longer those this
  // computer saved. That is enough for the link into another folder not to be followed.
  foreign.WriteWholeFile(std::string(ZR_AsText(*own.ReadWholeFile())) + "\n");  // whatever else somebody has changed

  Project read(foreign);
  EXPECT_TRUE(read.Image().IsMissing());
  EXPECT_EQ(read.reader.GetMissingImages().size(), 1u);
  EXPECT_TRUE(Project(read.Save(foreign, WriteFlags::LinkImages)).Image().IsMissing()) << "saving is no consent";

  const std::string text(ZR_AsText(*own.ReadWholeFile()));
  // The whole image element is replaced by a shape whose pattern names the same photograph. The 8
  // is the length of "</image>", so the closing tag goes too.
  foreign.WriteWholeFile(text.substr(0, text.find("<image")) + "<shape><pattern_fill img_src2='" + photo.GetPath() +
                         "'/></shape>" + text.substr(text.find("</image>") + 8));
  // Document and reader are used directly, as the constructor of Project would report the fill
  // that is left out here.
  CZR_VyrnDocument document;
  CZR_VyrnVyrpReader reader;
  reader.Read(foreign, document);
  EXPECT_EQ(reader.GetLeftOut(), 1);
}

TEST(ImageElement, APictureOutlastsItsWorkingCopyOrNothingIsSaved) {
  const CZR_Path file = TestFile("kept.vyrp5");
  CZR_Image plain(128, 64, 24);
  // One flat colour loses little in a JPEG, so a tolerance of 4 is enough below. The PNG has to
  // come back exactly.
  plain.FillPacked(0x30A0E0);
  for (const auto& [format, image] : {std::pair{ImageFormat::Jpeg, plain}, {ImageFormat::Png, Quarters(9, 5, true)}}) {
    const CZR_Path photo = TestFile("photo");
    photo.WriteWholeFile(ZR_AsText(*ZR_EncodeImage(image, format)));
    Project project;
    // The file goes before the save, so the writer has to get the picture from what is still held
    // in memory.
    project.Add(photo).GetPicture()->GetFile().DeleteFile();
    Project reopened(project.Save(file));
    EXPECT_EQ(reopened.Image().GetPicture()->IsJpeg(), format == ImageFormat::Jpeg);
    EXPECT_LE(Difference(*reopened.Image().LoadImageFile(), image), format == ImageFormat::Png ? 0 : 4);
  }
  // The file still holds the last project of the loop. A failed save must leave these bytes alone.
  const std::string before(ZR_AsText(*file.ReadWholeFile()));
  Project project;
  CZR_VyrnObjectImage& huge = project.Add(Magick("-size 6000x10 xc:red", "huge.png"));  // the screen has less of it
  huge.SetName("Sky");
  huge.GetPicture()->GetFile().DeleteFile();
  CZR_VyrnVyrpWriter writer;
  // The writer is called directly because Save expects success. It refuses the whole file and
  // gives the name of the object whose picture is lost.
  EXPECT_FALSE(writer.Write(file, project.document));
  EXPECT_EQ(writer.GetLostPicture(), "Sky");
  EXPECT_EQ(ZR_AsText(*file.ReadWholeFile()), before);
}

TEST(ImageElement, OlderAndDamagedForms) {
  const std::string png = ZR_Base64Encode(ZR_AsText(*Quarters(4, 2).EncodePng()));
  const std::string junk = TestFile("junk.png").GetPath(), photo = WritePhoto(TestFile("photo.jpg")).GetPath();
  CZR_Path(junk).WriteWholeFile("no picture");
  // Each row replaces the image element of a valid project. The same 4 by 2 PNG stated as 8 by 4
  // stays 4 pixels wide in vyrp5 and becomes 8 in vyrp6, but at 60000 it stays at 4. A crop from
  // -9 to 50 is cut to 0 to 50, and one that lacks a side is ignored, which gives 144.
  const struct {
    std::string ending, attributes;
    long width;  // of the picture; 0: the placeholder
    // Width of the object on the page, which may differ from that of the picture: a placeholder
    // keeps the 96 units its attributes state.
    double units;
  } kCases[] = {
      {"vyrp5", "img_w='8' img_h='4' img_data='" + png + "'", 4, 8},
      {"vyrp6", "img_w='8' img_h='4' img_data='" + png + "'", 8, 8},
      {"vyrp6", "img_w='60000' img_h='60000' img_data='" + png + "'", 4, 60000},
      {"vyrp5", "img_w='96' img_h='48' img_data='AAAA'", 0, 96},
      {"vyrp5", "img_data='AAAA' rel='junk.png' img_src2='" + junk + "' img_src_tmp='" + photo + "'", 144, 144},
      {"vyrp5", "img_src2='" + photo + "' img_cropl='-9' img_cropr='50' img_cropt='0' img_cropb='9'", 50, 50},
      {"vyrp5", "img_src2='" + photo + "' img_cropl='0' img_cropr='50' img_cropt='0'", 144, 144},
      {"vyrp5", "img_src2='/dev/zero' thumb_src='" + junk + "'", 0, 1},
      {"vyrp5", "img_src='a' img_w='2' img_h='1' img_d='24' img_data='AAAAAAAA'", 2, 2},
      {"vyrp5", "img_src='a' img_w='60000' img_h='60000' img_d='32' img_data='AAAA'", 0, 60000},
      {"vyrp5", "img_src='a' img_w='1000000000' img_h='1' img_d='32' img_data='AAAA'", 0, 1},
  };
  Project sample;
  sample.Add(CZR_Path(photo));
  const std::string text(ZR_AsText(*sample.Save(TestFile("sample.vyrp5")).ReadWholeFile()));
  for (const auto& [ending, attributes, width, units] : kCases) {
    const CZR_Path file = TestFile("case." + ending);
    // The old element is cut out up to its closing tag, which stays and closes the new one.
    file.WriteWholeFile(text.substr(0, text.find("<image")) + "<image " + attributes + ">" +
                        text.substr(text.find("</image>")));
    Project project;
    ASSERT_TRUE(project.reader.Read(file, project.document));
    // The comparison on the right gives 0 or 1, so a placeholder has to be counted exactly once,
    // either as left out or as missing, and a picture that was found not at all.
    EXPECT_EQ(project.reader.GetLeftOut() + project.reader.GetMissingImages().size(), width == 0) << attributes;
    EXPECT_EQ(project.Image().IsMissing() ? 0 : project.Image().GetPicture()->GetWidth(), width) << attributes;
    EXPECT_EQ(project.Image().GetBounds().Width(), units) << attributes;
  }
  // Reading must not remove files that a project names, not even one named as temporary.
  EXPECT_TRUE(CZR_Path(junk).FileExists() && CZR_Path(photo).FileExists());
}
