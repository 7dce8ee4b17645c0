/*
 * Maps the event's settings and its look onto C++ fields. For FlexibleSideContentCustomData the
 * work is split: Describe names the keys that go straight into a field, while ReadRest takes the
 * raw dictionary for the check on the duration and the list of level tiers. The key strings in
 * Describe are literals that repeat those in FlexibleSideContentConstants, so a renamed key has to
 * change in both places.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// LevelPool has no entry in Describe because it is filled here. Tiers are appended in the order of
// the data, so a second call on the same object would double them: a pool of two tiers would leave
// four entries.
void FlexibleSideContentCustomData::ReadRest(const Dictionary &data) {
    using Constants = FlexibleSideContentConstants;
    // An absent key and an explicit null count as the same, and both throw before any tier is
    // added. A duration of 0 passes.
    if (const Value *duration = data.Find(Constants::DURATION); !duration || duration->IsNull())
        throw MissingKeyError("The data of the side content has no \"duration\"");
    // The pool is optional: if it is absent or null, LevelPool stays as it was.
    if (const Value *pool = data.Find(Constants::LEVEL_POOL); pool && !pool->IsNull())
        for (const Value &tier : pool->AsList())
            LevelPool.emplace_back().FromObject(tier);
}

void FlexibleSideContentTrigger::Describe(TypeDescription<FlexibleSideContentTrigger> type) {
    type.Field<&FlexibleSideContentTrigger::Type>("type").Field<&FlexibleSideContentTrigger::Point>("point");
}

void FlexibleSideContentCustomData::Describe(TypeDescription<FlexibleSideContentCustomData> type) {
    using Self = FlexibleSideContentCustomData;
    type.Field<&Self::Duration>("duration")
        .Field<&Self::ConsecutiveWin>("consecutiveWin")
        .Field<&Self::ThemeAssetGuid>("theme_asset_guid")
        .Field<&Self::ThemeBundleName>("theme_bundle")
        .Field<&Self::AllowRetries>("allowRetries")
        .Field<&Self::SingleWin>("singleWin")
        .Field<&Self::Triggers>("eventTriggers")
        .Field<&Self::DynamicAssetBundles>("dynamicAssetBundles")
        .Field<&Self::BadgeSpriteKey>("badgeSpriteKey")
        .Field<&Self::PopupSpriteKey>("popupSpriteKey")
        .Field<&Self::MepBackgroundKey>("mepBackgroundKey")
        .Field<&Self::LevelBadgeKey>("levelBadgeKey")
        .Field<&Self::BannerColor>("bannerColor");
}

void FlexibleSideContentThemeData::Describe(TypeDescription<FlexibleSideContentThemeData> type) {
    using Self = FlexibleSideContentThemeData;
    type.Base<DataAsset>()
        .Fields<&Self::mainIcon, &Self::badgeMainIcon, &Self::loadingBackground, &Self::canvasBackground,
                &Self::titleBarImage, &Self::stageMainIcon, &Self::stageMainIconCompleted, &Self::startPopupBacking,
                &Self::infoInstructionImage, &Self::preLevelStripedBg, &Self::desperateBuyBgOverride,
                &Self::titleBarTitleKey, &Self::infoScreenTitleKey, &Self::backgroundColor, &Self::headerColor,
                &Self::titleTextColor, &Self::titleTextOutlineColor, &Self::accentColor, &Self::mainTextMaterial,
                &Self::secondaryTextMaterial, &Self::shouldCurve>();
}
DESCRIBED_TYPE(FlexibleSideContentThemeData, "Tarrowby.FlexibleSideContentThemeData")

}
