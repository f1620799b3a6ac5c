/*
 * Tests the object that holds a picture in a document: loading and cropping, following its
 * outline, ignoring the settings of its group, and drawing. Most checks draw through Drawn onto a
 * white surface that covers just the wanted area, and SeenAt does so for a single pixel. White
 * there means that nothing was drawn or that the picture has a hole. Two tests draw with extreme
 * matrices and then check that the same context still works.
 */
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "draw/DrawContext.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "tests/raster/Pictures.h"

namespace {

// Alpha is in the highest byte and red in the lowest.
constexpr unsigned kRed = 0xFF0000FF, kGreen = 0xFF00FF00, kBlue = 0xFFFF0000, kWhite = 0xFFFFFFFF;

std::unique_ptr<CZR_VyrnObjectImage> MakeImage(const CZR_Image& pixels) {
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  EXPECT_TRUE(image->SetImage(pixels));
  return image;
}

CZR_Image Drawn(const CZR_VyrnObject& object, const CZR_Rect& area, DrawFlags flags = DrawFlags::None) {
  CZR_DrawContext context;
  context.CreateSurface(area.Width(), area.Height(), SurfaceKind::Argb);
  context.FillAll(kWhite);
  // Moves the corner of the area to the origin, so pixel 0, 0 of the result is the top left of the
  // area.
  context.Translate(double(-area.left), double(-area.top));
  object.Draw(context, flags | DrawFlags::Fill | DrawFlags::Members, {});
  return context.CreateImage();
}

unsigned SeenAt(const CZR_VyrnObject& object, long x, long y, DrawFlags flags = DrawFlags::None) {
  return *Drawn(object, {x, y, x + 1, y + 1}, flags).GetPixel(0, 0);
}

}  // namespace

TEST(ImageObject, TakesSizeAndBytesFromItsFile) {
  // 600 by 300 pixels at 300 dpi make the 2 by 1 inches expected below.
  const CZR_Path file = Magick("rose: -resize 600x300! -density 300 -units PixelsPerInch", "Rose.JPG");
  CZR_VyrnObjectImage image;
  ASSERT_TRUE(image.LoadFromFile(file));
  // This file has no end, so loading must give up by itself. The checks that follow also show that
  // a failed load leaves the picture, its name and its bytes alone.
  EXPECT_FALSE(image.LoadFromFile(CZR_Path("/dev/zero")));
  EXPECT_EQ(image.GetSize(), (Point{2, 1}));
  EXPECT_EQ(image.GetName().value, "Rose.JPG");
  EXPECT_EQ(image.GetStoredBytes(), file.ReadWholeFile());

  CZR_VyrnObjectImage part;
  // Reaches beyond the picture on the left and at the bottom and is cut to 300 by 150 pixels,
  // which is 1 by 0.5 inches.
  const CZR_Rect crop{-5, 150, 300, 999};
  ASSERT_TRUE(part.LoadFromFile(file, &crop));
  EXPECT_EQ(part.GetSize(), (Point{1, 0.5}));
  EXPECT_EQ(ZR_FindImageFormat(*part.GetStoredBytes()), ImageFormat::Png);
  // The part begins at column 0, not -5, so only the row is shifted. The values can be equal
  // because PNG loses nothing.
  EXPECT_EQ(part.LoadImageFile()->GetPixel(7, 0), image.LoadImageFile()->GetPixel(7, 150));
}

TEST(ImageObject, ThePictureFollowsItsOutline) {
  CZR_VyrnObjectGroup group;
  CZR_VyrnObject& image = *group.AddChild(MakeImage(Quarters(40, 20, true)));
  EXPECT_EQ(SeenAt(group, 0, 0), kRed);
  EXPECT_EQ(SeenAt(group, 30, 15), kWhite);
  // The preview is red at four fifths over white, which leaves 51, or 0x33, in green and blue.
  EXPECT_EQ(SeenAt(group, 5, 5, DrawFlags::PreviewFill), 0xFF3333FFu);
  EXPECT_EQ(SeenAt(group, 5, 5, DrawFlags::OutlineAll), kWhite);
  ZR_FlipHorizontal(group);
  EXPECT_EQ(SeenAt(group, 5, 5), kGreen);
  group.ApplyMatrix({}, TransformFlags::Bake);
  // The flip brings blue from the left to the right, and a copy made after baking must show it
  // too.
  EXPECT_EQ(SeenAt(*image.Duplicate(DuplicateFlags::Geometry), 35, 15), kBlue);
  group.Transform(CZR_Matrix::Translation(96, 0), TransformFlags::None);  // as during a drag
  EXPECT_EQ(SeenAt(group, 96 + 5, 5), kGreen);
  EXPECT_EQ(SeenAt(group, 5, 5), kWhite);
}

TEST(ImageObject, IsPrintedWhateverIsSetForItsGroup) {
  CZR_VyrnObjectGroup group;
  const CZR_VyrnObject& image = *group.AddChild(MakeImage(Quarters(2, 2)));
  // All three must succeed on the group, or the checks on the image would prove nothing.
  EXPECT_TRUE(group.SetCutDrawType(CutDrawType::Cut) && group.SetWeld(true) && group.SetStyle(OutlineStyle::Blackout));
  EXPECT_EQ(image.GetCutDrawType().value, CutDrawType::PrintCutPrint);
  EXPECT_FALSE(image.CanBeCut() || image.GetWeld().value || image.GetStyleObject() || ZR_HasVisibleStroke(image));
}

TEST(ImageObject, TilesHaveNoSeams) {
  const auto image = MakeImage(ReadByMagick("rose:", "-resize 400x"));
  // The negative width mirrors the picture, so the tiles are tested with a flip, a reduction and a
  // rotation at once.
  ZR_Scale(*image, -0.37, 0.37);
  ZR_Rotate(*image, 25);
  image->SetPosition(0, 0);
  CZR_Image tiled(128, 128, 24);
  // Each tile is drawn into a context of its own, so it must pick the same pixels as the whole
  // does.
  for (const long x : {0, 64})
    for (const long y : {0, 64}) Drawn(*image, {x, y, x + 64, y + 64}).CopyInto(tiled, x, y);
  const CZR_Image whole = Drawn(*image, tiled.GetRect());
  for (long i = 40; i < 110; ++i)  // inside the picture, along both seams
    for (const auto& [x, y] : {std::pair(63L, i), {64L, i}, {i, 63L}, {i, 64L}})
      EXPECT_NEAR(tiled.GetPixelAddress(x, y)[1], whole.GetPixelAddress(x, y)[1], 2) << x << " " << y;
}

TEST(ImageObject, OneThatIsSquashedFlatHarmsNothingAroundIt) {
  for (const double height : {1e-3, 1e-5, 1e-9}) {
    const auto image = MakeImage(Quarters(96, 48));
    ZR_Scale(*image, 1, height);
    ZR_Rotate(*image, 45);
    image->SetPosition(0, 0);
    CZR_DrawContext context;
    context.CreateSurface(64, 64, SurfaceKind::Rgb);
    image->Draw(context, DrawFlags::Fill, {});
    // The fill is the real test: a context that the flat matrix had put out of order would not
    // paint it.
    context.FillAll(0x0000FF);
    EXPECT_EQ(context.CreateImage().GetPixel(32, 32).value_or(0) & 0xFFFFFF, 0x0000FFu) << height;
  }
}

TEST(ImageObject, OneThatIsSkewedFarAsideHarmsNothingAroundIt) {
  CZR_DrawContext context;
  context.CreateSurface(256, 256, SurfaceKind::Rgb);
  // The shear is more than 5,000 times the scale.
  Picture::FromImage(Quarters(20, 20))
      ->Paint(context, CZR_Matrix::Affine(3.56157, 0, 20406.3, 3.56157, 210.86, 210.86));
  context.FillAll(0x0000FF);
  EXPECT_EQ(context.CreateImage().GetPixel(32, 32).value_or(0) & 0xFFFFFF, 0x0000FFu);
}

TEST(ImageObject, OutputHasThePixelsThatTheScreenLacks) {
  CZR_Image stripes(3000, 2, 8);
  // The width is even, so both rows begin with white and the columns alternate all the way.
  for (long i = 0; i < 6000; i += 2) *stripes.GetPixelAddress(i, 0) = 255;
  const auto image = MakeImage(stripes);
  // The screen gets a reduced copy, in which white and black columns merge into the middle grey
  // 0x80. Full resolution must give back each stripe exactly.
  EXPECT_EQ(SeenAt(*image, 100, 0), 0xFF808080u);
  EXPECT_EQ(Difference(Drawn(*image, stripes.GetRect(), DrawFlags::FullResolution), stripes), 0);
}
