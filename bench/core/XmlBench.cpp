// A document of 50 MB, parsed, and every attribute read once; the floor is the bare library doing the same.
#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <malloc.h>

#include <cstdlib>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"

namespace {

// Compares the program's XML reader with plain libxml2 on the same text. Document builds that text
// on the first call and keeps it, so neither benchmark's loop contains the writing. Both loops
// parse, walk the paths and their nodes, read the four kinds of attributes and free the tree
// again. They add up what they read, so the compiler can't leave the reading out.
const std::string& Document() {
  static const std::string text = [] {
    CZR_XmlWriterMemory writer;
    writer.Open();
    for (long i = 0; writer.GetText().size() < 50'000'000; ++i) {
      // The ampersand has to be escaped in the text, so reading a name includes resolving an
      // entity.
      writer.WriteText("<path").WriteAttribute("name", "Path & Co. " + std::to_string(i)).WriteText(">\n");
      for (int node = 0; node < 8; ++node) {
        writer.WriteText("<node").WriteAttribute("kind", node % 3).WriteAttribute("x", i * 0.37);
        writer.WriteAttribute("y", node / 7.).WriteText("/>\n");
      }
      writer.WriteText("</path>\n");
    }
    writer.Close();
    // New memory costs more than parsing: both runs use what this one leaves behind.
    mallopt(M_TRIM_THRESHOLD, 2'000'000'000);
    mallopt(M_MMAP_THRESHOLD, 2'000'000'000);
    // A parse for its memory alone: it has to come after the two settings, so that what it frees
    // stays with the process.
    CZR_XmlReader().ParseMemory(writer.GetText());
    return writer.GetText();
  }();
  return text;
}

double BareValue(xmlNode* node, const char* name) {
  // xmlGetProp returns a copy that the caller must free. The attribute has to exist, as strtod
  // can't take a null pointer.
  xmlChar* value = xmlGetProp(node, BAD_CAST name);
  const double number = std::strtod(reinterpret_cast<const char*>(value), nullptr);
  xmlFree(value);
  return number;
}

void BM_Floor_BareLibrary(benchmark::State& state) {
  const std::string& text = Document();
  for (auto _ : state) {
    // XML_PARSE_HUGE lifts the library's built-in limits on size. The length is passed as an int,
    // which 50 million fits.
    xmlDoc* document =
        xmlReadMemory(text.data(), int(text.size()), nullptr, nullptr, XML_PARSE_HUGE | XML_PARSE_COMPACT);
    double sum = 0;
    for (xmlNode* path = xmlDocGetRootElement(document)->children; path; path = path->next) {
      // The line ends between the elements are text nodes of their own and have no attributes.
      if (path->type != XML_ELEMENT_NODE) continue;
      xmlChar* name = xmlGetProp(path, BAD_CAST "name");
      sum += xmlStrlen(name);
      xmlFree(name);
      for (xmlNode* node = path->children; node; node = node->next) {
        if (node->type != XML_ELEMENT_NODE) continue;
        sum += BareValue(node, "kind") + BareValue(node, "x") + BareValue(node, "y");
      }
    }
    benchmark::DoNotOptimize(sum);
    xmlFreeDoc(document);
  }
}
BENCHMARK(BM_Floor_BareLibrary)->Unit(benchmark::kMillisecond)->MinTime(3);

void BM_XmlReader(benchmark::State& state) {
  const std::string& text = Document();
  for (auto _ : state) {
    // Made inside the loop, so that freeing the tree is timed here as it is in the floor.
    CZR_XmlReader reader;
    reader.ParseMemory(text);
    double sum = 0;
    for (const CZR_XmlElement path : reader.GetRootElement().GetChildren()) {
      sum += double(path.GetAttribute("name").GetText().size());
      for (const CZR_XmlElement node : path.GetChildren()) {
        sum += double(node.GetAttribute("kind").GetLong()) + node.GetAttribute("x").GetDouble() +
               node.GetAttribute("y").GetDouble();
      }
    }
    benchmark::DoNotOptimize(sum);
  }
}
BENCHMARK(BM_XmlReader)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
