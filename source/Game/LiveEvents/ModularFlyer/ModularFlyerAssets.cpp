/*
 * Turns the lists of a data asset into tables that are searched by key, for popup images, badge
 * icons, badge animations and colors. OnLoaded builds the tables, and the TryGet methods read only
 * those, so a later change to a list has no effect until OnLoaded runs again. The Describe methods
 * register the lists and the fields of their entries under fixed names.
 */
#include "Game/LiveEvents/ModularFlyer/ModularFlyerAssets.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The member pointers pick the key and the value, so one function serves all four entry types.
// Clearing first means that a repeated load rebuilds the table instead of adding to it. In a map
// with unique keys, emplace leaves an existing entry alone, so if a key is listed first with red
// and then with blue, it stays red.
template <typename Entry, typename Key, typename Data, typename Entries>
static void Gather(const std::vector<Entry> &list, Key Entry::*key, Data Entry::*data, Entries &entries) {
    entries.clear();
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

// Returns a pointer into the table, not a copy, or null if the key is unknown. The table's find
// must accept a string_view.
template <typename Entries>
static const typename Entries::mapped_type *EntryOf(const Entries &entries, std::string_view key) {
    const auto found = entries.find(key);
    return found == entries.end() ? nullptr : &found->second;
}

// The data still belongs to the table. Don't keep the pointer across another OnLoaded, which
// clears the table; the same goes for the badge icons below.
const PopupImageMapping::PopupImageData *ModularFlyerAssets::TryGetPopupImageData(std::string_view key) const {
    return EntryOf(popupImageDataDict, key);
}
const BadgeIconMapping::BadgeIconData *ModularFlyerAssets::TryGetBadgeIconData(std::string_view key) const {
    return EntryOf(badgeIconDataDict, key);
}
AnimationClip *ModularFlyerAssets::TryGetBadgeAnimation(std::string_view key) const {
    // The table holds a Ref, which is unwrapped here. Null can therefore mean either that the key
    // is unknown or that its entry has no clip.
    const Ref<AnimationClip> *clip = EntryOf(badgeAnimationDict, key);
    return clip ? clip->Get() : nullptr;
}
std::optional<Color> ModularFlyerAssets::TryGetColor(std::string_view key) const {
    // The table comes first, so a listed key wins even if it could also be read as a color. A key
    // that isn't listed is parsed as a color itself, which lets callers pass either a listed name
    // or a written color.
    const Color *color = EntryOf(colorDict, key);
    return color ? *color : Color::TryParse(key);
}

void PopupImageMapping::PopupImageData::Describe(TypeDescription<PopupImageData> type) {
    // Each field's name is given as a separate string, so renaming the C++ member does not change
    // the name it is described by.
    type.Field<&PopupImageData::popupSprite>("popupSprite")
        .Field<&PopupImageData::popupTokenPosition>("popupTokenPosition")
        .Field<&PopupImageData::popupTokenSprite>("popupTokenSprite")
        .Field<&PopupImageData::popupTokenFontSize>("popupTokenFontSize")
        .Field<&PopupImageData::popupTokenAnimationClip>("popupTokenAnimationClip")
        .Field<&PopupImageData::popupTitleTextMaterialOverride>("popupTitleTextMaterialOverride")
        .Field<&PopupImageData::hideBell>("hideBell");
}
void PopupImageMapping::Describe(TypeDescription<PopupImageMapping> type) {
    type.Field<&PopupImageMapping::imageKey>("imageKey").Field<&PopupImageMapping::popupImageData>("popupImageData");
}
void BadgeIconMapping::BadgeIconData::Describe(TypeDescription<BadgeIconData> type) {
    type.Field<&BadgeIconData::badgeSprite>("badgeSprite")
        .Field<&BadgeIconData::badgeTokenPosition>("badgeTokenPosition")
        .Field<&BadgeIconData::badgeTokenSprite>("badgeTokenSprite")
        .Field<&BadgeIconData::badgeTokenFontSize>("badgeTokenFontSize")
        .Field<&BadgeIconData::badgeTokenAnimationClip>("badgeTokenAnimationClip")
        .Field<&BadgeIconData::badgeBackgroundOverride>("badgeBackgroundOverride")
        .Field<&BadgeIconData::badgeTextBorderOverride>("badgeTextBorderOverride")
        .Field<&BadgeIconData::hideBell>("hideBell")
        .Field<&BadgeIconData::hidePip>("hidePip")
        .Field<&BadgeIconData::showLock>("showLock");
}
void BadgeIconMapping::Describe(TypeDescription<BadgeIconMapping> type) {
    type.Field<&BadgeIconMapping::iconKey>("iconKey").Field<&BadgeIconMapping::badgeIconData>("badgeIconData");
}
void BadgeAnimationMapping::Describe(TypeDescription<BadgeAnimationMapping> type) {
    type.Field<&BadgeAnimationMapping::animationKey>("animationKey")
        .Field<&BadgeAnimationMapping::animationClip>("animationClip");
}
void ColorMapping::Describe(TypeDescription<ColorMapping> type) {
    type.Field<&ColorMapping::colorKey>("colorKey").Field<&ColorMapping::color>("color");
}
void ModularFlyerAssets::Describe(TypeDescription<ModularFlyerAssets> type) {
    // Only the lists are described. The tables are left out because OnLoaded derives them from the
    // lists.
    type.Base<DataAsset>()
        .Field<&ModularFlyerAssets::popupImageMappingList>("popupImageMappingList")
        .Field<&ModularFlyerAssets::badgeIconMappingList>("badgeIconMappingList")
        .Field<&ModularFlyerAssets::badgeAnimationMappingList>("badgeAnimationMappingList")
        .Field<&ModularFlyerAssets::colorMappingList>("colorMappingList");
}
DESCRIBED_TYPE(ModularFlyerAssets, "Tarrowby.ModularFlyerAssets")

}
