/*
 * Turns four lists of keyed entries into maps once the asset is loaded, and answers lookups from
 * those maps. The type description covers only the lists; the maps are derived from them, so a
 * lookup finds no entry until OnLoaded has run. Popup and badge pass in keys from a flyer's
 * settings and have to cope with a miss, which is null or, for a colour, an empty optional.
 */
#include "Game/LiveEvents/Flyer/ModularFlyerAssets.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Rebuilds one map from its list. The member pointers pick the key and the data, so one template
// serves all four entry types.
template <typename Entry, typename Key, typename Data, typename Entries>
static void Gather(const std::vector<Entry> &list, Key Entry::*key, Data Entry::*data, Entries &entries) {
    // Without this, entries of an earlier load would survive a second one and, being first, win
    // over the new ones.
    entries.clear();
    // emplace does nothing if the key is already there: of two entries with the key "sale", the
    // second is dropped.
    for (const Entry &entry : list)
        entries.emplace(entry.*key, entry.*data);
}

void ModularFlyerAssets::OnLoaded() {
    Gather(popupImageMappingList, &PopupImageMapping::imageKey, &PopupImageMapping::popupImageData, popupImageDataDict);
    Gather(badgeIconMappingList, &BadgeIconMapping::iconKey, &BadgeIconMapping::badgeIconData, badgeIconDataDict);
    Gather(badgeAnimationMappingList, &BadgeAnimationMapping::animationKey, &BadgeAnimationMapping::animationClip,
           badgeAnimationDict);
    Gather(colorMappingList, &ColorMapping::colorKey, &ColorMapping::color, colorDict);
}

// The maps compare with std::less<>, so a string_view is looked up without making a std::string.
// The pointer leads into the map and holds only until OnLoaded clears it.
template <typename Entries>
static const typename Entries::mapped_type *EntryOf(const Entries &entries, std::string_view key) {
    const auto found = entries.find(key);
    return found == entries.end() ? nullptr : &found->second;
}

const PopupImageMapping::PopupImageData *ModularFlyerAssets::TryGetPopupImageData(std::string_view key) const {
    return EntryOf(popupImageDataDict, key);
}
const BadgeIconMapping::BadgeIconData *ModularFlyerAssets::TryGetBadgeIconData(std::string_view key) const {
    return EntryOf(badgeIconDataDict, key);
}
AnimationClip *ModularFlyerAssets::TryGetBadgeAnimation(std::string_view key) const {
    const Ref<AnimationClip> *clip = EntryOf(badgeAnimationDict, key);
    // Null has two causes here: no entry for the key, or an entry whose clip is not set.
    return clip ? clip->Get() : nullptr;
}
std::optional<Color> ModularFlyerAssets::TryGetColor(std::string_view key) const {
    const Color *color = EntryOf(colorDict, key);
    // The map goes first, so an entry with the key "red" overrides the colour that the word itself
    // would give.
    return color ? *color : Color::TryParse(key);
}

void PopupImageMapping::PopupImageData::Describe(TypeDescription<PopupImageData> type) {
    type.Fields<&PopupImageData::popupSprite, &PopupImageData::popupTokenPosition, &PopupImageData::popupTokenSprite,
                &PopupImageData::popupTokenFontSize, &PopupImageData::popupTokenAnimationClip,
                &PopupImageData::popupTitleTextMaterialOverride, &PopupImageData::hideBell>();
}
void PopupImageMapping::Describe(TypeDescription<PopupImageMapping> type) {
    type.Fields<&PopupImageMapping::imageKey, &PopupImageMapping::popupImageData>();
}
void BadgeIconMapping::BadgeIconData::Describe(TypeDescription<BadgeIconData> type) {
    type.Fields<&BadgeIconData::badgeSprite, &BadgeIconData::badgeTokenPosition, &BadgeIconData::badgeTokenSprite,
                &BadgeIconData::badgeTokenFontSize, &BadgeIconData::badgeTokenAnimationClip,
                &BadgeIconData::badgeBackgroundOverride, &BadgeIconData::badgeTextBorderOverride,
                &BadgeIconData::hideBell, &BadgeIconData::hidePip, &BadgeIconData::showLock>();
}
void BadgeIconMapping::Describe(TypeDescription<BadgeIconMapping> type) {
    type.Fields<&BadgeIconMapping::iconKey, &BadgeIconMapping::badgeIconData>();
}
void BadgeAnimationMapping::Describe(TypeDescription<BadgeAnimationMapping> type) {
    type.Fields<&BadgeAnimationMapping::animationKey, &BadgeAnimationMapping::animationClip>();
}
void ColorMapping::Describe(TypeDescription<ColorMapping> type) {
    type.Fields<&ColorMapping::colorKey, &ColorMapping::color>();
}
// A new list needs a field here and a Gather call in OnLoaded, or its map stays empty.
void ModularFlyerAssets::Describe(TypeDescription<ModularFlyerAssets> type) {
    type.Base<DataAsset>()
        .Fields<&ModularFlyerAssets::popupImageMappingList, &ModularFlyerAssets::badgeIconMappingList,
                &ModularFlyerAssets::badgeAnimationMappingList, &ModularFlyerAssets::colorMappingList>();
}
DESCRIBED_TYPE(ModularFlyerAssets, "Tarrowby.ModularFlyerAssets")

}
