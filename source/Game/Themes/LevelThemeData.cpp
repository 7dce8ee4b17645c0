/*
 * Picks the figure for the win celebration, finds a block's entry in a theme container, and
 * describes the level theme containers to the type system. The two lookups only read the loaded
 * assets and keep no state. The rest lists each class's fields by member pointer and registers the
 * containers by name, so a field added to a class must also be added to its list here.
 */
#include "Game/Themes/LevelThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The order of the definitions is their priority. If the first one's validator fails and the
// second and third both pass, the second is returned. RuloTemplate is the fallback, and may itself
// be null.
SceneObject *WinCelebrationThemeData::GetThemeTemplate() const {
    for (const ThemeIconDefinition &icon : themeIconDefinitions) {
        // A definition without a template is passed over before its validator is asked, so it
        // can't hide a later one. One without a validator is never shown, as CanShow is false for
        // it.
        if (icon.themeIconTemplate && icon.CanShow())
            return icon.ThemeIconTemplate();
    }
    return RuloTemplate.Get();
}

// The key is the guid inside a weak reference and not a field of the entry, so a function is
// passed here instead of a member pointer.
const AbstractBlockThemeData::EventData *AbstractBlockThemeData::GetEventDataVariant(std::string_view guid) const {
    return FindThemeEntry(eventDataVariants, guid,
                          [](const EventData &entry) { return entry.blockThemeTemplate.GUID(); });
}

void LevelCanvasThemeData::Describe(TypeDescription<LevelCanvasThemeData> type) {
    using Self = LevelCanvasThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::backgroundSprite, &Self::monthlyThemeSprite, &Self::movesSprite, &Self::goalsSprite,
                &Self::topBgSprite, &Self::movesBannerSprite, &Self::goalsBannerSprite, &Self::counterSprite,
                &Self::landscapeCounterSprite, &Self::landscapeCounterTopSprite, &Self::ruloTopHudBG, &Self::chefHat,
                &Self::chefBody, &Self::chefBowtie, &Self::chefOther>();
}
void GameHUDThemeData::Describe(TypeDescription<GameHUDThemeData> type) {
    using Self = GameHUDThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::gameHUDBorderV, &Self::gameHUDTopV, &Self::gameHUDBorderH, &Self::gameHUDTopH,
                &Self::gameHUDTopper>();
}
void AbstractBlockThemeData::EventData::Describe(TypeDescription<EventData> type) {
    using Self = EventData;
    type.Fields<&Self::blockThemeTemplate, &Self::BlockSprite, &Self::SpriteScale>();
}
// Abstract() marks the type only in its description. The C++ class declares no pure virtual
// function.
void AbstractBlockThemeData::Describe(TypeDescription<AbstractBlockThemeData> type) {
    using Self = AbstractBlockThemeData;
    type.Base<DataAsset>().Fields<&Self::SpriteAtlas, &Self::eventDataVariants>().Abstract();
}
// This class and the next add no fields. They are separate types because the theme service loads a
// container by its type, which keeps the pictures for blocks apart from those for tiles.
void BlockThemeData::Describe(TypeDescription<BlockThemeData> type) { type.Base<AbstractBlockThemeData>(); }
void BlockTileThemeData::Describe(TypeDescription<BlockTileThemeData> type) { type.Base<AbstractBlockThemeData>(); }
void ThemeIconDefinition::Describe(TypeDescription<ThemeIconDefinition> type) {
    using Self = ThemeIconDefinition;
    type.Fields<&Self::themeIconTemplate, &Self::validator>();
}
void WinCelebrationThemeData::Describe(TypeDescription<WinCelebrationThemeData> type) {
    using Self = WinCelebrationThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::RuloTemplate, &Self::GoldMedalTemplate, &Self::ParticleMaterial,
                &Self::DefaultThemeSpriteLibrary, &Self::themeIconDefinitions>();
}

// The entry types, EventData and ThemeIconDefinition, have a Describe but aren't registered here
// by name.
DESCRIBED_TYPE(LevelCanvasThemeData, "Tarrowby.LevelCanvasThemeData")
DESCRIBED_TYPE(GameHUDThemeData, "Tarrowby.GameHUDThemeData")
DESCRIBED_TYPE(AbstractBlockThemeData, "Tarrowby.AbstractBlockThemeData")
DESCRIBED_TYPE(BlockThemeData, "Tarrowby.BlockThemeData")
DESCRIBED_TYPE(BlockTileThemeData, "Tarrowby.BlockTileThemeData")
DESCRIBED_TYPE(WinCelebrationThemeData, "Tarrowby.WinCelebrationThemeData")

}
