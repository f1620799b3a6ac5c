#include "core/platform/Clipboard.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QClipboard>
#include <QImage>
#include <QMimeData>
#include <QUrl>

TEST(Clipboard, TakesTextsAndPicturesAndKnowsItsOwnMark) {
  using Content = CZR_Clipboard::Content;
  CZR_Clipboard& clipboard = ZR_Clipboard();
  ASSERT_TRUE(ZR_InitTemporaryFolder());
  QClipboard& system = *QApplication::clipboard();

  ASSERT_TRUE(clipboard.SetOwn());
  EXPECT_EQ(clipboard.GetContent(), Content::Own);
  EXPECT_FALSE(clipboard.GetText());

  system.setText("Größe");
  EXPECT_EQ(clipboard.GetContent(), Content::Text);
  EXPECT_EQ(clipboard.GetText(), "Größe");

  QImage picture(3, 2, QImage::Format_RGB32);
  picture.fill(Qt::red);
  system.setImage(picture);
  ASSERT_EQ(clipboard.GetContent(), Content::Image);
  EXPECT_EQ(QImage(QString::fromStdString(clipboard.GetImage()->GetPath())), picture);

  auto* const both = new QMimeData;
  both->setText("Red");
  both->setImageData(picture);
  system.setMimeData(both);
  EXPECT_EQ(clipboard.GetText(), "Red");
  EXPECT_TRUE(clipboard.GetImage());

  // A file manager gives the names as text, too.
  auto* const files = new QMimeData;
  files->setText("/tmp/Größe 1.svg");
  files->setUrls({QUrl::fromLocalFile("/tmp/Größe 1.svg"), QUrl("https://example.org/a.svg")});
  system.setMimeData(files);
  EXPECT_EQ(clipboard.GetContent(), Content::Files);
  ASSERT_EQ(clipboard.GetFiles().size(), 1u);
  EXPECT_EQ(clipboard.GetFiles()[0].GetPath(), "/tmp/Größe 1.svg");

  // Another copy of the program has objects of its own.
  auto* const foreign = new QMimeData;
  foreign->setData("com.brenvik.vyrn.obj", "12345678");
  system.setMimeData(foreign);
  EXPECT_EQ(clipboard.GetContent(), Content::None);
}
