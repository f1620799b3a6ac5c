/*
 * Builds filter lists from patterns and checks the descriptions, endings and order that come out.
 */
#include "ui/windows/FileFilterList.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(FileFilterList, TakesDescriptionsAndOtherEndingsFromTheTableOfTypes) {
  CZR_FileFilterList list;
  list.AddFilter("*.jpg");
  // Case is ignored and the table decides which ending comes first, so this one yields "tif".
  list.AddFilter("*.TIFF");
  list.AddFilter("*.unknown");
  const CZR_FileFilter& jpeg = *list.GetFilter(0);
  EXPECT_EQ(jpeg.description, "JPEG (*.jpg)");
  EXPECT_THAT(jpeg.GetExtensions(), ElementsAre("jpg", "jpeg"));
  EXPECT_TRUE(jpeg.Matches("JPEG"));
  EXPECT_FALSE(jpeg.Matches("jp"));
  EXPECT_EQ(list.GetFilter(1)->GetFirstExtension(), "tif");
  EXPECT_EQ(list.GetFilter(2)->description, "UNKNOWN (*.unknown)");
  // An index past the end gives null rather than failing.
  EXPECT_EQ(list.GetFilter(3), nullptr);
}

TEST(FileFilterList, PutsAllReadableFirstAndAllFilesLast) {
  CZR_FileFilterList list;
  list.AddFilterPatterns("Vectors", {"*.svg", "*.svgz"});
  list.AddFilter("*.pdf");
  // Gathers the patterns of the filters added so far and goes to the front, moving Vectors to 1
  // and pdf to 2; all files then lands at 3.
  list.AddAllReadable(-1);
  list.AddAllFiles();
  EXPECT_THAT(list.GetFilter(0)->patterns, ElementsAre("*.svg", "*.svgz", "*.pdf"));
  EXPECT_TRUE(list.GetFilter(3)->Matches("anything"));
  EXPECT_THAT(list.GetFilter(3)->GetExtensions(), ElementsAre("*"));
}
