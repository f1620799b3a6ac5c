// What all binary records of objects (ObjectStream.h) have in common: how they begin, and the object's em size.
//
// A record begins with a random number, the object's name, and a second random number. Most numbers after that are
// written with offsets added, which are computed from these two and from `key`: any number that the caller chooses, and
// passes again when the record is read.
#pragma once

#include "project/binary/PathBlock.h"

class CZR_VyrnObject;

inline constexpr int kDeepestRecord = 200;  // levels of objects in objects

struct RecordHead {
  CZR_String name;
  RecordOffsets offsets;  // to take off the numbers that follow in the record
};

RecordOffsets ZR_WriteRecordHead(const CZR_VyrnObject& object, std::uint32_t key, CZR_BitStreamLittleEndian& stream);
RecordHead ZR_ReadRecordHead(std::uint32_t key, CZR_BitReaderLittleEndian& reader);

// The em size is a scale that the object's outline once had in each direction (Attributes::EmWidth and EmHeight). It is
// kept for other programs; here only ZR_ReadBinaryV1 multiplies outlines by it.
void ZR_WriteEmSize(const CZR_VyrnObject& object, const RecordOffsets& offsets, CZR_BitStreamLittleEndian& stream);
// None: it is infinite, so damaged.
std::optional<Point> ZR_ReadEmSize(const RecordOffsets& offsets, CZR_BitReaderLittleEndian& reader);
void ZR_SetEmSize(CZR_VyrnObject& object, Point size);
