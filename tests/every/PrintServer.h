// A printing system of the test's own, which keeps its jobs, and what is to be seen on the pages that it gets.
#pragma once

#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <fstream>
#include <thread>

#include "core/files/Path.h"
#include "core/platform/RunProgram.h"
#include "draw/Image.h"
#include "tests/core/Outside.h"

// Its default queue has A4, with wide margins, and Letter; "plain" names no papers, and "closed" takes no jobs.
class PrintServer {
 public:
  static constexpr const char* kOffice = "office$(x);y";

  PrintServer() {
    char folder[] = "/tmp/zandrel-cups-XXXXXX";  // short, for its socket
    m_folder = mkdtemp(folder);
    std::ofstream files(In("files.conf")), settings(In("cupsd.conf"));
    for (const char* const key : {"ServerRoot", "StateDir", "CacheDir", "RequestRoot"})
      files << key << " " << m_folder << "\n";
    for (const char* const key : {"ErrorLog", "AccessLog", "PageLog", "Printcap"})
      files << key << " " << In(key) << "\n";
    files << "FileDevice Yes" << std::endl;
    settings << "Listen " << In("socket") << "\nBrowsing No\nDefaultAuthType None\nDirtyCleanInterval 0\n"
             << "<Policy default>\nJobPrivateValues none\n<Limit All>\nOrder deny,allow\n</Limit>\n</Policy>\n"
             << std::flush;
    std::ofstream(In("office.ppd")) << kDescription;
    std::string words[] = {"/usr/bin/setpriv", "--pdeathsig", "KILL",          "/usr/sbin/cupsd", "-f", "-c",
                           In("cupsd.conf"),   "-s",          In("files.conf")};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    EXPECT_EQ(posix_spawn(&m_process, arguments[0], nullptr, nullptr, arguments.data(), environ), 0);
    setenv("CUPS_SERVER", In("socket").c_str(), 1);
    while (Call({"env", "LC_ALL=C", "lpstat", "-r"}).Contains("not running") &&
           waitpid(m_process, nullptr, WNOHANG) == 0)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));

    // None is started, so each keeps the files of its jobs.
    Call({"/usr/sbin/lpadmin", "-p", kOffice, "-v", "file:///dev/null", "-P", In("office.ppd"), "-o", "PageSize=A4"});
    for (const char* const queue : {"plain", "closed"})
      Call({"/usr/sbin/lpadmin", "-p", queue, "-v", "file:///dev/null"});
    Call({"/usr/sbin/cupsaccept", kOffice, "plain"});
    Call({"/usr/sbin/lpadmin", "-d", kOffice});
  }
  ~PrintServer() {
    unsetenv("CUPS_SERVER");
    kill(m_process, SIGKILL);
    waitpid(m_process, nullptr, 0);
    CZR_Path(m_folder).DeleteFile();
  }

  // Jobs count from 1.
  CZR_Path GetFile(int job) const { return CZR_Path(In(ZR_FormatText("d%05d-001", job))); }
  CZR_String GetOptions(int job) const {
    return CZR_String(ZR_AsText(CZR_Path(In(ZR_FormatText("c%05d", job))).ReadWholeFile().value_or(Bytes())));
  }

  // In inches.
  struct Sheet {
    Point size{};
    CZR_DoubleRect ink{};  // around all of it
    double inkArea = 0;
  };
  Sheet Look(int job) const {
    constexpr double kDpi = 200;
    Call({"pdftoppm", "-gray", "-r", "200", "-singlefile", GetFile(job).GetPath(), In("page")});
    std::ifstream picture(In("page.pgm"));
    std::string kind;
    long width = 0, height = 0, white = 0;
    (picture >> kind >> width >> height >> white).ignore();
    Sheet sheet{{double(width) / kDpi, double(height) / kDpi}, {99, 99, 0, 0}};
    std::string row(std::size_t(width), 0), blank(row.size(), char(white));
    for (long y = 0; picture.read(row.data(), width); ++y) {
      if (row == blank) continue;
      for (long x = 0; x < width; ++x) {
        if (std::uint8_t(row[std::size_t(x)]) > 200) continue;
        sheet.ink.Include({double(x) / kDpi, double(y) / kDpi, double(x + 1) / kDpi, double(y + 1) / kDpi});
        sheet.inkArea += 1 / (kDpi * kDpi);
      }
    }
    return sheet;
  }

 private:
  static constexpr const char* kDescription = R"ppd(*PPD-Adobe: "4.3"
*FormatVersion: "4.3"
*FileVersion: "1"
*LanguageVersion: English
*LanguageEncoding: ISOLatin1
*PCFileName: "OFFICE.PPD"
*Manufacturer: "Nobody"
*Product: "(Office)"
*ModelName: "Office"
*ShortNickName: "Office"
*NickName: "Office"
*PSVersion: "(3010.000) 0"
*cupsFilter2: "application/pdf application/pdf 0 -"
*OpenUI *PageSize: PickOne
*DefaultPageSize: A4
*PageSize Letter: ""
*PageSize A4: ""
*CloseUI: *PageSize
*DefaultImageableArea: A4
*ImageableArea Letter: "18 18 594 774"
*ImageableArea A4: "18 72 559.28 805.89"
*DefaultPaperDimension: A4
*PaperDimension Letter: "612 792"
*PaperDimension A4: "595.28 841.89"
)ppd";

  std::string In(std::string_view name) const { return m_folder + "/" + std::string(name); }

  std::string m_folder;
  pid_t m_process = 0;
};
