/*
 * Rebuilds keyed maps from the lists that designers fill in. Each dictionary does so in OnLoaded,
 * and only the lists are described as fields, so the maps are derived data. Lookups then go
 * through AssetDictionary, while a booster's pair chooses between its two sprites anew at each
 * call.
 */
#include "Game/Levels/SpriteDictionaries.h"

#include "Game/Player/LevelUtil.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

Sprite *BoosterSpritePair::Sprite() const {
    // NewSprite is tested first, so a booster without one falls back to CommonSprite even in
    // levels with the new gameplay.
    return (NewSprite && LevelUtil::IsInLevelNewGameplay() ? NewSprite : CommonSprite).Get();
}

void BoosterSpriteDictionary::OnLoaded() {
    // Without clearing, emplace would keep entries of an earlier load, or ones put in by Set, over
    // those of the list.
    entries.clear();
    for (const BoosterSprite &booster : boosterSprites)
        entries.emplace(booster.BoosterName, BoosterSpritePair{booster.Sprite, booster.NewSprite});
}

void DailySpecialTaskSpriteDictionary::OnLoaded() {
    entries.clear();
    // Stores the whole row, so that the reader can still choose between sprite and multiSprite.
    for (const DailySpecialTaskSprite &task : taskSprites)
        entries.emplace(task.ScoreType, task);
}

void GameViewCloudSpriteDictionary::OnLoaded() {
    // An unknown cloudType falls back to the entry "01"; if the list lacks that, operator[]
    // throws.
    entries.clear();
    for (const GameViewCloudSprite &cloud : cloudSprites)
        entries.emplace(cloud.cloudType, cloud.sprite);
}

void BoosterSpriteDictionary::BoosterSprite::Describe(TypeDescription<BoosterSprite> type) {
    type.Fields<&BoosterSprite::BoosterName, &BoosterSprite::Sprite, &BoosterSprite::NewSprite>();
}
void BoosterSpriteDictionary::Describe(TypeDescription<BoosterSpriteDictionary> type) {
    type.Base<DataAsset>().Fields<&BoosterSpriteDictionary::boosterSprites>();
}
DESCRIBED_TYPE(BoosterSpriteDictionary, "Tarrowby.BoosterSpriteDictionary")

void DailySpecialTaskSprite::Describe(TypeDescription<DailySpecialTaskSprite> type) {
    using Self = DailySpecialTaskSprite;
    type.Fields<&Self::ScoreType, &Self::sprite, &Self::multiSprite>();
}
void DailySpecialTaskSpriteDictionary::Describe(TypeDescription<DailySpecialTaskSpriteDictionary> type) {
    type.Base<DataAsset>().Fields<&DailySpecialTaskSpriteDictionary::taskSprites>();
}
DESCRIBED_TYPE(DailySpecialTaskSpriteDictionary, "Tarrowby.DailySpecialTaskSpriteDictionary")

void GameViewCloudSpriteDictionary::GameViewCloudSprite::Describe(TypeDescription<GameViewCloudSprite> type) {
    type.Fields<&GameViewCloudSprite::cloudType, &GameViewCloudSprite::sprite>();
}
void GameViewCloudSpriteDictionary::Describe(TypeDescription<GameViewCloudSpriteDictionary> type) {
    type.Base<DataAsset>().Fields<&GameViewCloudSpriteDictionary::cloudSprites>();
}
DESCRIBED_TYPE(GameViewCloudSpriteDictionary, "Tarrowby.GameViewCloudSpriteDictionary")

}
