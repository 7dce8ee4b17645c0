#include "Game/Themes/LevelThemeData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

SceneObject *WinCelebrationThemeData::GetThemeTemplate() const {
    for (const ThemeIconDefinition &icon : themeIconDefinitions) {
        if (icon.themeIconTemplate && icon.CanShow())
            return icon.ThemeIconTemplate();
    }
    return RuloTemplate.Get();
}

const AbstractBlockThemeData::EventData *AbstractBlockThemeData::GetEventDataVariant(std::string_view guid) const {
    return FindThemeEntry(eventDataVariants, guid,
                          [](const EventData &entry) { return entry.blockThemeTemplate.GUID(); });
}

#define FIELD(name) Field<&Self::name>(#name)
void LevelCanvasThemeData::Describe(TypeDescription<LevelCanvasThemeData> type) {
    using Self = LevelCanvasThemeData;
    type.Base<DataAsset>()
        .FIELD(backgroundSprite)
        .FIELD(monthlyThemeSprite)
        .FIELD(movesSprite)
        .FIELD(goalsSprite)
        .FIELD(topBgSprite)
        .FIELD(movesBannerSprite)
        .FIELD(goalsBannerSprite)
        .FIELD(counterSprite)
        .FIELD(landscapeCounterSprite)
        .FIELD(landscapeCounterTopSprite)
        .FIELD(ruloTopHudBG)
        .FIELD(chefHat)
        .FIELD(chefBody)
        .FIELD(chefBowtie)
        .FIELD(chefOther);
}
void GameHUDThemeData::Describe(TypeDescription<GameHUDThemeData> type) {
    using Self = GameHUDThemeData;
    type.Base<DataAsset>()
        .FIELD(gameHUDBorderV)
        .FIELD(gameHUDTopV)
        .FIELD(gameHUDBorderH)
        .FIELD(gameHUDTopH)
        .FIELD(gameHUDTopper);
}
void AbstractBlockThemeData::EventData::Describe(TypeDescription<EventData> type) {
    using Self = EventData;
    type.FIELD(blockThemeTemplate).FIELD(BlockSprite).FIELD(SpriteScale);
}
void AbstractBlockThemeData::Describe(TypeDescription<AbstractBlockThemeData> type) {
    using Self = AbstractBlockThemeData;
    type.Base<DataAsset>().FIELD(SpriteAtlas).FIELD(eventDataVariants).Abstract();
}
void BlockThemeData::Describe(TypeDescription<BlockThemeData> type) { type.Base<AbstractBlockThemeData>(); }
void BlockTileThemeData::Describe(TypeDescription<BlockTileThemeData> type) { type.Base<AbstractBlockThemeData>(); }
void ThemeIconDefinition::Describe(TypeDescription<ThemeIconDefinition> type) {
    using Self = ThemeIconDefinition;
    type.FIELD(themeIconTemplate).FIELD(validator);
}
void WinCelebrationThemeData::Describe(TypeDescription<WinCelebrationThemeData> type) {
    using Self = WinCelebrationThemeData;
    type.Base<DataAsset>()
        .FIELD(RuloTemplate)
        .FIELD(GoldMedalTemplate)
        .FIELD(ParticleMaterial)
        .FIELD(DefaultThemeSpriteLibrary)
        .FIELD(themeIconDefinitions);
}
#undef FIELD

DESCRIBED_TYPE(LevelCanvasThemeData, "Tarrowby.LevelCanvasThemeData")
DESCRIBED_TYPE(GameHUDThemeData, "Tarrowby.GameHUDThemeData")
DESCRIBED_TYPE(AbstractBlockThemeData, "Tarrowby.AbstractBlockThemeData")
DESCRIBED_TYPE(BlockThemeData, "Tarrowby.BlockThemeData")
DESCRIBED_TYPE(BlockTileThemeData, "Tarrowby.BlockTileThemeData")
DESCRIBED_TYPE(WinCelebrationThemeData, "Tarrowby.WinCelebrationThemeData")

}
