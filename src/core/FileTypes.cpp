#include "core/FileTypes.h"

#include <algorithm>

#include "core/text/String.h"

namespace {

constexpr FileType kTypes[] = {
    {"*", "All Files (*.*)"},
    {"ai", "Adobe Illustrator (*.ai)"},
    {"aiff", "AIFF (*.aiff)", "aiff;aif"},
    {"script", "Script (*.script)"},
    {"art", "Art (*.art)"},
    {"bin", "Binary (*.bin)"},
    {"bmp", "Bitmap (*.bmp)"},
    {"doc", "Microsoft Word Document (*.doc)"},
    {"dvc", "Device (*.dvc)"},
    {"dst", "Tajima Embroidery (*.dst)"},
    {"exp", "Melco Embroidery (*.exp)"},
    {"fcm", "ScanNCut (*.fcm)"},
    {"fla", "Flash Document (*.fla)"},
    {"flc", "Flic Animation (*.flc)"},
    {"flv", "Flash Video (*.flv)"},
    {"gsd", "Graphtec Design (*.gsd)"},
    {"nc", "G-code (*.nc)"},
    {"html", "HTML (*.html)", "htm;html"},
    {"hus", "Husqvarna Embroidery (*.hus)"},
    {"ico", "Icon (*.ico)"},
    {"icns", "Icons (*.icns)"},
    {"ini", "Settings (*.ini)"},
    {"jef", "Janome Embroidery (*.jef)"},
    {"jpg", "JPEG (*.jpg)", "jpg;jpeg"},
    {"mds", "My Digital Studio (*.mds)"},
    {"mov", "QuickTime Movie (*.mov)"},
    // Without this row, an MP3 file would be shown as the next type, MPEG, which has that ending, too.
    {"mp3", "MP3 (*.mp3)"},
    {"mpg", "MPEG (*.mpg)", "mpg;mpeg;mp3"},
    {"mp4", "MPEG-4 (*.mp4)"},
    {"otf", "Open Type Font (*.otf)"},
    {"opf", "Single Line Font (*.opf)"},
    {"pec", "Brother Embroidery (*.pec)"},
    {"pes", "Brother Embroidery (*.pes)"},
    {"pct", "PICT (*.pict)", "pct;pict"},
    {"plt", "HPGL Plotter (*.plt)"},
    {"psd", "Photoshop (*.psd)"},
    {"prn", "Printer File (*.prn)"},
    {"strings", "Strings (*.strings)"},
    {"studio", "Silhouette Studio (*.studio)"},
    {"studio3", "Silhouette Studio 3 (*.studio3)"},
    {"vyrn", "VYRN (*.vyrn)", {}, FileKind::Design},
    {"vyrn2", "VYRN 2 (*.vyrn2)", {}, FileKind::Design},
    {"vyrnorder", "VYRN Order (*.vyrnorder)", {}, FileKind::Order},
    {"vyrnorder2", "VYRN Order 2 (*.vyrnorder2)", {}, FileKind::Order},
    {"vyrnproj", "VYRN Publish Project (*.vyrnproj)"},
    {"datasource", "Template Data Source (*.datasource)"},
    {"vyrp", "Zandrel (*.vyrp)", {}, FileKind::Project},
    {"vyrplib", "Zandrel Library (*.vyrplib)"},
    {"vyrplib2", "Zandrel 2 Library (*.vyrplib2)"},
    {"vyrp2", "Zandrel 2 (*.vyrp2)", {}, FileKind::Project},
    {"vyrp3", "Zandrel 3 (*.vyrp3)", {}, FileKind::Project},
    {"vyrp4", "Zandrel 4 (*.vyrp4)", {}, FileKind::Project},
    {"vyrp5", "Zandrel 5 (*.vyrp5)", {}, FileKind::Project},
    {"vyrp6", "Zandrel 6 (*.vyrp6)", {}, FileKind::Project},
    {"vyrp7", "Zandrel 7 (*.vyrp7)"},
    {"vyrl", "Zandrel Lib (*.vyrl)"},
    {"vyrl2", "Zandrel 2 Lib (*.vyrl2)"},
    {"sew", "Janome Embroidery (*.sew)"},
    {"svgz", "SVG Compressed (*.svgz)"},
    {"swf", "Flash Animation (*.swf)"},
    {"exe", "Windows Program (*.exe)"},
    {"tiff", "TIFF (*.tiff)", "tif;tiff"},
    {"tga", "Targa (*.tga)", "tga;targa"},
    {"txt", "Text (*.txt)"},
    {"ttf", "True Type Font (*.ttf)"},
    {"vip", "Viking Embroidery (*.vip)"},
    {"wmv", "Windows Media Video (*.wmv)"},
    {"wpc", "Funtime (*.wpc)"},
    {"xxx", "Singer Embroidery (*.xxx)"},
    {"zip", "ZIP (*.zip)", {}, FileKind::Archive},
};

}  // namespace

std::vector<std::string_view> FileType::GetEndings() const {
  std::vector<std::string_view> found;
  std::string_view rest = endings.empty() ? ending : endings;
  for (std::size_t end; (end = rest.find(';')) != rest.npos; rest.remove_prefix(end + 1))
    found.push_back(rest.substr(0, end));
  found.push_back(rest);
  return found;
}

const FileType* ZR_FindFileType(std::string_view ending) {
  for (const FileType& type : kTypes)
    if (ZR_IsEqualNoCase(type.ending, ending)) return &type;
  const auto has = [&](const FileType& type) {
    return std::ranges::any_of(type.GetEndings(),
                               [&](std::string_view other) { return ZR_IsEqualNoCase(other, ending); });
  };
  const auto* const found = std::ranges::find_if(kTypes, has);
  return found == std::end(kTypes) ? nullptr : found;
}
