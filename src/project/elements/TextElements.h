// Texts, their letters and fonts, and the group of a text and its path.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

// The whole element.
void ZR_WriteText(const CZR_VyrnObject& text, FieldWriter& fields);
void ZR_WriteGlyph(const CZR_VyrnObject& letter, FieldWriter& fields);
// What they have beyond the attributes and records of any object; when all below them is read.
void ZR_ReadText(CZR_VyrnObject& text, CZR_XmlElement element, CZR_VyrnVyrpState& state);
void ZR_ReadGlyph(CZR_VyrnObject& letter, CZR_XmlElement element, CZR_VyrnVyrpState& state);

// Of a group of a text and its path; other objects have none.
void ZR_WriteStartLength(const CZR_VyrnObject& group, FieldWriter& fields);
void ZR_ReadStartLength(CZR_VyrnObject& group, CZR_XmlElement element, CZR_VyrnVyrpState& state);

// When a file's page is read: texts are joined to their paths, and empty ones go.
void ZR_SettleTexts(CZR_VyrnObject& root);
