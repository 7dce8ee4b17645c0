#include "Game/Levels/SpriteDictionaries.h"

#include "Game/Player/LevelUtil.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

Sprite *BoosterSpritePair::Sprite() const {
    return (NewSprite && LevelUtil::IsInLevelNewGameplay() ? NewSprite : CommonSprite).Get();
}

void BoosterSpriteDictionary::OnLoaded() {
    entries.clear();
    for (const BoosterSprite &booster : boosterSprites)
        entries.emplace(booster.BoosterName, BoosterSpritePair{booster.Sprite, booster.NewSprite});
}

void DailySpecialTaskSpriteDictionary::OnLoaded() {
    entries.clear();
    for (const DailySpecialTaskSprite &task : taskSprites)
        entries.emplace(task.ScoreType, task);
}

void GameViewCloudSpriteDictionary::OnLoaded() {
    entries.clear();
    for (const GameViewCloudSprite &cloud : cloudSprites)
        entries.emplace(cloud.cloudType, cloud.sprite);
}

void BoosterSpriteDictionary::BoosterSprite::Describe(TypeDescription<BoosterSprite> type) {
    type.Field<&BoosterSprite::BoosterName>("BoosterName")
        .Field<&BoosterSprite::Sprite>("Sprite")
        .Field<&BoosterSprite::NewSprite>("NewSprite");
}
void BoosterSpriteDictionary::Describe(TypeDescription<BoosterSpriteDictionary> type) {
    type.Base<DataAsset>().Field<&BoosterSpriteDictionary::boosterSprites>("boosterSprites");
}
DESCRIBED_TYPE(BoosterSpriteDictionary, "Tarrowby.BoosterSpriteDictionary")

void DailySpecialTaskSprite::Describe(TypeDescription<DailySpecialTaskSprite> type) {
    type.Field<&DailySpecialTaskSprite::ScoreType>("ScoreType")
        .Field<&DailySpecialTaskSprite::sprite>("sprite")
        .Field<&DailySpecialTaskSprite::multiSprite>("multiSprite");
}
void DailySpecialTaskSpriteDictionary::Describe(TypeDescription<DailySpecialTaskSpriteDictionary> type) {
    type.Base<DataAsset>().Field<&DailySpecialTaskSpriteDictionary::taskSprites>("taskSprites");
}
DESCRIBED_TYPE(DailySpecialTaskSpriteDictionary, "Tarrowby.DailySpecialTaskSpriteDictionary")

void GameViewCloudSpriteDictionary::GameViewCloudSprite::Describe(TypeDescription<GameViewCloudSprite> type) {
    type.Field<&GameViewCloudSprite::cloudType>("cloudType").Field<&GameViewCloudSprite::sprite>("sprite");
}
void GameViewCloudSpriteDictionary::Describe(TypeDescription<GameViewCloudSpriteDictionary> type) {
    type.Base<DataAsset>().Field<&GameViewCloudSpriteDictionary::cloudSprites>("cloudSprites");
}
DESCRIBED_TYPE(GameViewCloudSpriteDictionary, "Tarrowby.GameViewCloudSpriteDictionary")

}
