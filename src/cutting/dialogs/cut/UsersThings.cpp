#include "cutting/dialogs/cut/UsersThings.h"

#include <unordered_set>

#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "output/CutResult.h"

namespace Text {
constexpr TextId kTexts{31294}, kLines{31265}, kShapes{31295}, kObjects{31296};
}

static TextId NameKind(const CZR_VyrnObject& thing) {
  if (thing.IsText()) return Text::kTexts;
  const auto isOpen = [](const CutPath& each) { return !each.path->IsClosed(); };
  const CZR_VyrnObject* const its = &thing;
  return std::ranges::all_of(ZR_ListCutPaths({&its, 1}), isOpen) ? Text::kLines : Text::kShapes;
}

UsersThings::UsersThings(CZR_VyrnPage& page) {
  page.GetRoot().Walk([this](CZR_VyrnObject& object) {
    if (!object.IsText()) return m_things.emplace(object.GetTreeOrder(), &object), true;
    object.Walk([&](const CZR_VyrnObject& letter) { m_things.emplace(letter.GetTreeOrder(), &object); });
    return false;
  });
}

Things UsersThings::Of(const CutObjects& objects, std::size_t copies) const {
  Things things;
  std::unordered_set<const CZR_VyrnObject*> met;
  std::optional<TextId> kind;
  for (CZR_VyrnObject* const object : objects) {
    const auto found = m_things.find(object->GetTreeOrder());
    if (found == m_things.end() || !met.insert(found->second).second) continue;
    CZR_VyrnObject* const thing = found->second;
    things.objects.push_back(thing);
    const TextId its = NameKind(*thing);
    kind = !kind || kind == its ? its : Text::kObjects;
  }
  things.name = ZR_SayCount(things.objects.size() * copies, kind.value_or(Text::kObjects));
  return things;
}

CZR_String ZR_SayCount(std::size_t count, TextId oneAndMany) {
  const CZR_String texts(oneAndMany);
  const std::size_t bar = texts.find('|');
  return count == 1 ? CZR_String(texts.substr(0, bar)) : ZR_FormatText(CZR_String(texts.substr(bar + 1)), count);
}
