// 100,000 shapes of 10 nodes each. Files of version 2 beside the bare library parsing them; the binary stream beside a
// copy of the same tree.
#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <malloc.h>

#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "project/ProjectFile.h"
#include "project/binary/ObjectStream.h"

namespace {

constexpr int kShapes = 100'000, kNodes = 10;

// Lays the shapes on a grid with 400 in a row. Both divisions work on integers: shape 801 is in
// column 1 of row 2, so its node 0 is at (2.7, 8.6). The height grows with the square of the node,
// so the ten nodes form a bend and not a straight line.
Point NodeOf(int shape, int node) {
  return {shape % 400 * 2.7 + node * 0.37, shape / 400 * 4.3 + node * node * 0.0431};
}

// With so many members in each group; 0: there are none.
CZR_Path MakeFile(int members) {
  std::string text = "<xml><zandrel><vyrn2_data><pages><page><layers>\n";
  for (int i = 1; i <= kShapes; ++i) {
    text += ZR_FormatText("<layer name='Layer' color='255'><objects><shape id='%d'><outlines><path i='1'>\n", i);
    for (int node = 0; node < kNodes; ++node) {
      text += ZR_FormatText("<pt i='%d' x='%g' y='%g' t='l' a='p'/>\n", node + 1, NodeOf(i, node).x, NodeOf(i, node).y);
    }
    text += "</path></outlines></shape></objects></layer>\n";
  }
  text += "</layers><groups>";
  // Shapes have the ids 1 to 100,000 and groups go on from there, so no id is used twice. With two
  // members, i is 1, 3, 5 and so on, and the groups get 100001, 100003, 100005. The number of
  // members must divide kShapes, or the last group would name shapes that the file does not have.
  for (int i = 1; members > 0 && i <= kShapes; i += members) {
    text += ZR_FormatText("<group id='%d'>", kShapes + i);
    for (int member = i; member < i + members; ++member) text += ZR_FormatText("<obj id='%d'/>", member);
    text += "</group>\n";
  }
  ZR_InitTemporaryFolder();
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("bench.vyrp2");
  file.WriteWholeFile(text + "</groups></page></pages></vyrn2_data></zandrel></xml>");
  // New memory costs more than the work: the runs use what this one leaves behind.
  mallopt(M_TRIM_THRESHOLD, 2'000'000'000);
  CZR_VyrnDocument document;
  CZR_VyrnVyrpReader().Read(file, document);
  return file;
}

// The tree has the nodes of the file's formula without any XML. Shapes count from 0 here and from
// 1 in the file, so the two are one grid place apart.
ObjectPtr MakeTree() {
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  for (int i = 0; i < kShapes; ++i) {
    CZR_VyrnPathList& paths = group->AddChild(std::make_unique<CZR_VyrnObjectShape>())->GetPathList();
    for (int node = 0; node < kNodes; ++node) paths.LineTo(NodeOf(i, node).x, NodeOf(i, node).y);
    paths.EndPath(PathEnd::Open);
  }
  return group;
}

void BM_Floor_BareLibraryParsesVersion2(benchmark::State& state) {
  const CZR_Path file = MakeFile(int(state.range()));
  // Freeing the tree is part of the measured time, as the end of the document is in
  // BM_OpenVersion2. XML_PARSE_HUGE lifts the library's limits on the size of its input.
  for (auto _ : state) xmlFreeDoc(xmlReadFile(file.GetPath().c_str(), nullptr, XML_PARSE_HUGE | XML_PARSE_COMPACT));
}

void BM_OpenVersion2(benchmark::State& state) {
  const CZR_Path file = MakeFile(int(state.range()));
  for (auto _ : state) {
    CZR_VyrnDocument document;
    benchmark::DoNotOptimize(CZR_VyrnVyrpReader().Read(file, document));
  }
}

void BM_Floor_BinaryDuplicate(benchmark::State& state) {
  const ObjectPtr tree = MakeTree();
  for (auto _ : state) benchmark::DoNotOptimize(tree->Duplicate(DuplicateFlags::Geometry));
}

void BM_WriteBinary(benchmark::State& state) {
  const ObjectPtr tree = MakeTree();
  for (auto _ : state) {
    // A new stream for each run: with one for all, every run would add to the bytes of the last.
    CZR_BitStreamLittleEndian stream;
    benchmark::DoNotOptimize(ZR_WriteBinary(*tree, stream, 1));
  }
}

void BM_ReadBinary(benchmark::State& state) {
  CZR_BitStreamLittleEndian stream;
  // The tree lives until the end of this statement, so only its bytes are left when the reading
  // starts. Writer and reader are given the same 1.
  ZR_WriteBinary(*MakeTree(), stream, 1);
  for (auto _ : state) {
    CZR_BitReaderLittleEndian reader(ZR_AsText(stream.GetByteVector()));
    // Without this check a stream that is refused early would look like a very fast read.
    if (!ZR_ReadBinary(reader, 1, ObjectKind::Group)) state.SkipWithError("refused");
  }
}

// The argument is the number of members in a group: no groups at all, one group of all 100,000
// shapes, or 50,000 groups of two.
BENCHMARK(BM_Floor_BareLibraryParsesVersion2)->Arg(0)->Arg(kShapes)->Arg(2)->Unit(benchmark::kMillisecond)->MinTime(3);
BENCHMARK(BM_OpenVersion2)->Arg(0)->Arg(kShapes)->Arg(2)->Unit(benchmark::kMillisecond)->MinTime(3);
BENCHMARK(BM_Floor_BinaryDuplicate)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_WriteBinary)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_ReadBinary)->Unit(benchmark::kMillisecond);

}  // namespace
