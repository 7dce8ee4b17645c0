/*
 * Turns a string key into a colour, a material or a sprite reference by searching lists held in
 * data assets. The three getters share one lookup, Look, so they treat missing and repeated keys
 * alike. The Describe functions register the row types as well as the tables, as the tables' lists
 * are made of those rows.
 */
#include "Game/LiveEvents/Collection/CollectionV2ThemeTables.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Returns the value of this key, or the default.
template <typename Item, typename Value>
static const Value &Look(const std::vector<Item> &table, std::string_view key, Value Item::*value,
                         const Value &defaultValue) {
    // Keys are compared exactly, and the first of several equal keys wins, so the order of the
    // rows matters only for duplicates.
    const auto found = std::ranges::find(table, key, &Item::key);
    // This is a reference into the table or to the caller's default, so the default must not be a
    // temporary.
    return found == table.end() ? defaultValue : (*found).*value;
}

const Color &ScriptableCollectionV2PopupThemeTable::GetColor(std::string_view key) const {
    return Look(colorTableItems, key, &ColorTableItem::color, defaultColor);
}
// The default stands in only for a key that isn't listed; a listed row with no material set gives
// null.
Material *ScriptableCollectionV2PopupThemeTable::GetLetterMaterial(std::string_view key) const {
    return Look(letterMaterialTableItems, key, &MaterialTableItem::material, defaultLetterMaterial).Get();
}
const WeakReference &ScriptableCollectionV2WelcomeEventThemeTable::GetCharacterSprite(std::string_view key) const {
    return Look(characterSpriteTableItems, key, &SpriteTableItem::backgroundSprite, defaultCharacterSprite);
}

void ScriptableCollectionV2PopupThemeTable::ColorTableItem::Describe(TypeDescription<ColorTableItem> type) {
    type.Fields<&ColorTableItem::key, &ColorTableItem::color>();
}
void ScriptableCollectionV2PopupThemeTable::MaterialTableItem::Describe(TypeDescription<MaterialTableItem> type) {
    type.Fields<&MaterialTableItem::key, &MaterialTableItem::material>();
}
void ScriptableCollectionV2WelcomeEventThemeTable::SpriteTableItem::Describe(TypeDescription<SpriteTableItem> type) {
    type.Fields<&SpriteTableItem::key, &SpriteTableItem::backgroundSprite>();
}
void ScriptableCollectionV2PopupThemeTable::Describe(TypeDescription<ScriptableCollectionV2PopupThemeTable> type) {
    using Self = ScriptableCollectionV2PopupThemeTable;
    type.Base<DataAsset>()
        .Fields<&Self::colorTableItems, &Self::defaultColor, &Self::letterMaterialTableItems,
                &Self::defaultLetterMaterial>();
}
void ScriptableCollectionV2WelcomeEventThemeTable::Describe(
    TypeDescription<ScriptableCollectionV2WelcomeEventThemeTable> type) {
    using Self = ScriptableCollectionV2WelcomeEventThemeTable;
    type.Base<DataAsset>().Fields<&Self::characterSpriteTableItems, &Self::defaultCharacterSprite>();
}
DESCRIBED_TYPE(ScriptableCollectionV2PopupThemeTable, "Tarrowby.ScriptableCollectionV2PopupThemeTable")
DESCRIBED_TYPE(ScriptableCollectionV2WelcomeEventThemeTable, "Tarrowby.ScriptableCollectionV2WelcomeEventThemeTable")

}
