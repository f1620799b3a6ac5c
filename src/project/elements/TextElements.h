// Texts, their letters and fonts, and the group of a text and its path.
#pragma once

#include "project/codec/VyrnVyrpState.h"
#include "project/elements/Fields.h"

// These write the whole element.
void ZR_WriteText(const CZR_VyrnObject& text, FieldWriter& fields);
void ZR_WriteGlyph(const CZR_VyrnObject& letter, FieldWriter& fields);
// These read what only texts and letters have. Call them when the rest of the element is read, with all that is in it.
void ZR_ReadText(CZR_VyrnObject& text, CZR_XmlElement element, CZR_VyrnVyrpState& state);
void ZR_ReadGlyph(CZR_VyrnObject& letter, CZR_XmlElement element, CZR_VyrnVyrpState& state);

// The start length is how far along its path a text begins, in units. It belongs to the group of both. For other
// objects these do nothing.
void ZR_WriteStartLength(const CZR_VyrnObject& group, FieldWriter& fields);
void ZR_ReadStartLength(CZR_VyrnObject& group, CZR_XmlElement element, CZR_VyrnVyrpState& state);

// Call it when a file's page is read: it lays texts along their paths, and removes empty texts.
void ZR_SettleTexts(CZR_VyrnObject& root);
