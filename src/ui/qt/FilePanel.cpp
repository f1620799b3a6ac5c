// The panels in which files and folders are chosen.
#include <QApplication>
#include <QFile>
#include <QFileDialog>
#include <QFileIconProvider>
#include <QFileInfo>
#include <QGridLayout>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QMimeDatabase>
#include <QPointer>
#include <QScreen>
#include <QStandardPaths>
#include <QTreeView>
#include <algorithm>

#include "core/MessageBox.h"
#include "core/files/ShownName.h"
#include "core/files/WaitForFile.h"
#include "core/text/SharedTexts.h"
#include "core/threads/MainQueue.h"
#include "core/threads/PatientCall.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "ui/qt/DialogKeys.h"
#include "ui/qt/FolderWays.h"
#include "ui/qt/ModalRun.h"
#include "ui/windows/FileDialog.h"

namespace {

QString FromText(std::string_view text) { return QString::fromUtf8(text.data(), qsizetype(text.size())); }

QStringList NamesOf(const CZR_FileFilterList& filters) {
  QStringList names;
  for (const CZR_FileFilter& filter : filters.GetFilters()) {
    QStringList patterns;
    for (const CZR_String& ending : filter.GetExtensions())
      patterns += ending == "*" ? QString("*") : "*." + FromText(ending);
    names += FromText(filter.description) + " (" + patterns.join(' ') + ")";
  }
  return names;
}

QPixmap ToPixmap(const CZR_Image& image, double deviceScale) {
  CZR_DrawContext paper;
  if (image.IsEmpty() || !paper.CreateSurface(image.GetWidth(), image.GetHeight(), SurfaceKind::Rgb)) return {};
  paper.FillAll(0xFFFFFFu);
  paper.DrawImage(image, image.GetRect());
  paper.Flush();
  const QImage pixels(paper.GetPixelData(), int(image.GetWidth()), int(image.GetHeight()), paper.GetStride(),
                      QImage::Format_RGB32);
  QPixmap pixmap = QPixmap::fromImage(pixels.copy());
  pixmap.setDevicePixelRatio(deviceScale);
  return pixmap;
}

// Chooses icons by the files' names. Qt's own provider opens each file, on the main thread.
class IconsByName : public QFileIconProvider {
 public:
  QIcon icon(const QFileInfo& file) const override {
    if (file.isDir()) return QFileIconProvider::icon(Folder);
    const QMimeType type = GetType(file);
    return QIcon::fromTheme(type.iconName(), QIcon::fromTheme(type.genericIconName(), QFileIconProvider::icon(File)));
  }
  QString type(const QFileInfo& file) const override { return file.isDir() ? "Folder" : GetType(file).comment(); }

 private:
  static QMimeType GetType(const QFileInfo& file) {
    return QMimeDatabase().mimeTypeForFile(file.fileName(), QMimeDatabase::MatchExtension);
  }
};

class FilePanel : public QFileDialog {
 public:
  // Without a folder, Qt would look at the last one.
  FilePanel(const CZR_FileDialogParams& params, FileMode mode, AcceptMode purpose)
      : QFileDialog(ZR_FrontWindow(), {}, FindFolder(FromText(params.folder.GetPath()), purpose == AcceptSave)),
        m_filters(params.filters) {
    static IconsByName icons;
    setIconProvider(&icons);
    if (params.preview) setOption(DontUseNativeDialog);  // the desktop's own panel has no room for it
    if (params.preview) AddPreview(params.preview);
    setFileMode(mode);
    setAcceptMode(purpose);
    setOption(HideNameFilterDetails);
    setLabelText(FileType, "Format:");
    setOption(ShowDirsOnly, mode == Directory);
    // Only Qt's own panel has a layout; the desktop's has none. Qt's does not ask before a file is replaced: we do,
    // once the name has its ending, see ShallAsk.
    setOption(DontConfirmOverwrite, layout() != nullptr);
    if (!params.title.empty()) setWindowTitle(FromText(params.title));
    if (!params.prompt.empty()) setLabelText(Accept, FromText(params.prompt));
    m_firstFolder = directory().absolutePath();
    if (!m_filters.GetFilters().empty()) setNameFilters(NamesOf(m_filters));
    if (!params.name.empty()) selectFile(FromText(params.name));
    if (layout()) Furnish();
  }

  CZR_FileDialogResult GetResult() {
    const QString chosen = selectedFiles().value(0);  // the user may have typed the name with its folder
    s_lastFolder = QFileInfo(chosen).isFile() || acceptMode() == AcceptSave ? QFileInfo(chosen).absolutePath()
                                                                            : directory().absolutePath();
    CZR_FileDialogResult result{.filter = std::max(0, GetFilterIndex())};
    for (const QString& file : selectedFiles()) result.paths.push_back(ZR_FindShownFile(file.toStdString()));
    return result;
  }

  // The desktop's own panel asks before it replaces a file, but about the name that was typed.
  bool ShallAsk() const { return layout() || m_isCompleted; }

 protected:
  // The list that completes a name would stay open, and keep the focus from the window that comes to the front.
  void done(int answer) override {
    if (QWidget* const completions = QApplication::activePopupWidget()) completions->close();
    const QString folder = directory().absolutePath();
    if (folder != m_firstFolder) s_lastFolder = folder;  // whoever cancels need not look for it again
    QFileDialog::done(answer);
  }

  void accept() override {
    if (m_ways && !m_ways->HasAnswered(findChild<QLineEdit*>("fileNameEdit")->text())) return;
    const QString file = selectedFiles().value(0);
    if (acceptMode() == AcceptSave && !file.isEmpty() && !QFileInfo(file).isDir()) CompleteName(file);
    QFileDialog::accept();
  }

 private:
  // A folder on a server that does not answer is passed over: the panel would not open. So is one where nothing can be
  // saved, as that of the clip art that was imported last.
  static QString FindFolder(const QString& wanted, bool saves) {
    for (const QString& folder : {wanted, s_lastFolder}) {
      if (folder.isEmpty() || !ZR_AnswersAtOnce(CZR_Path(folder.toStdString()))) continue;
      const QFileInfo info(folder);
      if (info.isDir() && (!saves || info.isWritable())) return folder;
    }
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QFileInfo(documents).isDir() ? documents : QDir::homePath();
  }

  // Memory sticks and other disks, where desktops mount them. One that does not answer would keep the panel waiting.
  static QStringList ListSticks() {
    QStringList sticks;
    QFile mounts("/proc/self/mounts");
    if (!mounts.open(QFile::ReadOnly)) return sticks;
    for (const QByteArray& line : mounts.readAll().split('\n')) {
      QByteArray folder = line.split(' ').value(1);
      if (!folder.startsWith("/media/") && !folder.startsWith("/run/media/")) continue;
      for (const auto& [code, sign] : {std::pair("\\040", " "), {"\\011", "\t"}, {"\\134", "\\"}})
        folder.replace(code, sign);
      if (ZR_AnswersAtOnce(CZR_Path(folder.toStdString()))) sticks << QFile::decodeName(folder);
    }
    return sticks;
  }

  // Makes Qt's own panel larger, and adds the usual folders and the memory sticks to its places.
  void Furnish() {
    ZR_ArrangeButtons(*this);
    QList<QUrl> places = sidebarUrls();
    using Paths = QStandardPaths;
    for (const auto kind :
         {Paths::DesktopLocation, Paths::DocumentsLocation, Paths::DownloadLocation, Paths::PicturesLocation}) {
      const QString folder = Paths::writableLocation(kind);
      if (QFileInfo(folder).isDir() && !places.contains(QUrl::fromLocalFile(folder)))
        places << QUrl::fromLocalFile(folder);
    }
    for (const QString& stick : ListSticks()) places << QUrl::fromLocalFile(stick);
    setSidebarUrls(places);
    if (auto* const list = findChild<QWidget*>("sidebar")) list->setMinimumWidth(150);
    m_ways = new FolderWays(*this);
    if (auto* const label = findChild<QLabel*>("fileTypeLabel")) {
      label->setBuddy(findChild<QWidget*>("fileTypeCombo"));
      setLabelText(FileType, "&Format:");
    }
    if (auto* const files = findChild<QTreeView*>("treeView")) ShowWholeColumns(*files->header());
    resize(QSize(900, 560).boundedTo(screen()->availableSize()));
  }

  // The name gets what room the size and the date leave; the ending tells the type.
  static void ShowWholeColumns(QHeaderView& header) {
    enum { Name, Size, Type, Date };
    header.hideSection(Type);
    header.setStretchLastSection(false);
    header.setSectionResizeMode(Name, QHeaderView::Stretch);
    for (const int column : {Size, Date}) header.setSectionResizeMode(column, QHeaderView::ResizeToContents);
  }

  using ReadPreview = decltype(CZR_FileDialogParams::preview);
  static constexpr int kPreviewSide = 200;

  void AddPreview(const ReadPreview& read) {
    auto* const grid = qobject_cast<QGridLayout*>(layout());
    if (!grid) return;
    auto* const view = new QLabel(this);
    view->setObjectName("preview");
    view->setFrameShape(QFrame::StyledPanel);
    view->setAlignment(Qt::AlignCenter);
    view->setFixedWidth(kPreviewSide + 2 * view->frameWidth());
    grid->addWidget(view, 1, grid->columnCount());
    const auto asked = std::make_shared<int>(0);
    connect(this, &QFileDialog::currentChanged, view, [view = QPointer(view), read, asked](const QString& file) {
      view->clear();
      LoadPreview(view, read, ZR_FindShownFile(file.toStdString()), asked);
    });
  }

  // Reads a preview on another thread: a huge file, or a slow server, does not hold up the panel. When previews arrive
  // late, only that of the file selected last is shown. `asked` counts them.
  static void LoadPreview(const QPointer<QLabel>& view, const ReadPreview& read, const CZR_Path& file,
                          const std::shared_ptr<int>& asked) {
    const double scale = view->devicePixelRatioF();
    PatientCall([=, number = ++*asked] {
      const auto image = std::make_shared<const CZR_Image>(read(file, long(kPreviewSide * scale)));
      ZR_PostToMain([=] {
        if (view && number == *asked) view->setPixmap(ToPixmap(*image, scale));
      });
    });
  }

  int GetFilterIndex() const {
    const QString name = selectedNameFilter();  // the filter's whole name, or the name as it is shown
    const auto& filters = m_filters.GetFilters();
    for (int i = 0; i < std::ssize(filters); ++i)
      if (name == nameFilters().value(i) || name == FromText(filters[std::size_t(i)].description).simplified())
        return i;
    return -1;
  }

  // The format with that ending; "All Files" is none. -1: there is none.
  int FindFormat(const QString& ending) const {
    const auto& filters = m_filters.GetFilters();
    const auto found = std::ranges::find_if(filters, [&](const CZR_FileFilter& filter) {
      return filter.GetFirstExtension() != "*" && filter.Matches(ending.toStdString());
    });
    return found == filters.end() ? -1 : int(found - filters.begin());
  }

  // A typed ending chooses its format; a name without one gets that of the chosen format.
  void CompleteName(const QString& file) {
    const CZR_FileFilter* const filter = m_filters.GetFilter(GetFilterIndex());
    const QString ending = QFileInfo(file).suffix();
    if (!filter || filter->Matches(ending.toStdString())) return;
    const int other = FindFormat(ending);
    if (other >= 0) selectNameFilter(nameFilters().value(other));  // another filter changes the name, too
    if (focusWidget()) focusWidget()->clearFocus();                // or Qt leaves alone what is being typed
    selectFile(other >= 0 ? file : file + "." + FromText(filter->GetFirstExtension()));
    m_isCompleted = true;
  }

  static inline QString s_lastFolder;
  QString m_firstFolder;
  FolderWays* m_ways = nullptr;  // null: the desktop's own panel is shown
  const CZR_FileFilterList m_filters;
  bool m_isCompleted = false;
};

bool MayReplace(const CZR_Path& file) {
  const CZR_String question = ZR_FormatText(CZR_String(Text::kAskReplace), file.GetFilename());
  return CZR_MessageBox{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kProduct), question}.Show() == Answer::kOk;
}

// Deletes the panel, unless that would hang: its thread looks at each file in the folder, and deleting waits for it.
// With a server among them that has gone, the hidden panel stays.
void Discard(FilePanel& panel) {
  constexpr std::chrono::milliseconds kUnnoticed{300};
  const CZR_Path last(panel.directory().absolutePath().toStdString());
  // Qt keeps the folder, and looks at it before the next panel opens: this one has nothing in it that could hang.
  panel.setDirectory(QString::fromStdString(CZR_Path().SetInTemporaryFolder("").GetPath()));
  const PatientCall look([folder = last] {
    for (const CZR_Path& each : folder.GetChildPaths()) each.FileExists();
  });
  if (look.WaitFor(kUnnoticed)) return panel.deleteLater();
  panel.setParent(nullptr);
  panel.hide();
}

CZR_FileDialogResult Choose(const CZR_FileDialogParams& params, QFileDialog::FileMode mode,
                            QFileDialog::AcceptMode purpose = QFileDialog::AcceptOpen, bool* shallAsk = nullptr) {
  // Null as soon as its owner has taken it along.
  const QPointer<FilePanel> panel = new FilePanel(params, mode, purpose);
  const auto run = std::make_shared<ModalRun>([panel] {
    panel->reject();
    return true;
  });
  QObject::connect(panel, &QDialog::finished,
                   [run](int answer) { run->End(answer == QDialog::Accepted ? Answer::kOk : Answer::kCancel); });
  QObject::connect(panel, &QObject::destroyed, [run] { run->End(Answer::kCancel); });
  panel->setWindowModality(Qt::ApplicationModal);
  panel->show();
  const Code answer = run->Run();
  if (!panel) return {};
  if (shallAsk) *shallAsk = panel->ShallAsk();
  const CZR_FileDialogResult result = answer == Answer::kOk ? panel->GetResult() : CZR_FileDialogResult{};
  Discard(*panel);
  return result;
}

}  // namespace

// Files on a disk that sleeps are waited for, with Cancel: the caller can read them at once.
CZR_FileDialogResult ZR_OpenFiles(const CZR_FileDialogParams& params) {
  CZR_FileDialogResult result =
      Choose(params, params.multiple ? QFileDialog::ExistingFiles : QFileDialog::ExistingFile);
  if (!ZR_WaitForFiles(result.paths)) return {};
  return result;
}

// After No to "replace the file?" the panel opens again.
CZR_FileDialogResult ZR_SaveFile(const CZR_FileDialogParams& params) {
  for (CZR_FileDialogParams again = params;;) {
    bool shallAsk = false;
    CZR_FileDialogResult result = Choose(again, QFileDialog::AnyFile, QFileDialog::AcceptSave, &shallAsk);
    if (!result.paths.empty() && !ZR_WaitForFile(result.paths[0])) return {};
    if (result.paths.empty() || !shallAsk || !result.paths[0].FileExists() || MayReplace(result.paths[0]))
      return result;
    again.folder = result.paths[0].GetFolder();
    again.name = result.paths[0].GetFilename();
  }
}

CZR_FileDialogResult ZR_ChooseFolder(const CZR_FileDialogParams& params) {
  return Choose(params, QFileDialog::Directory);
}
