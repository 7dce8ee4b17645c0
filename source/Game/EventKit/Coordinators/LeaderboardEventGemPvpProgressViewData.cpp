/*
 * Loads the pictures and scene objects of a ranking's screens as one batch. Load pairs each
 * configured weak reference with the public Ref that it fills, and the batch's completion callback
 * sets isLoaded. A new picture therefore needs its two fields, an add call and an entry in
 * Describe.
 */
#include "Game/EventKit/Coordinators/LeaderboardEventGemPvpProgressViewData.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void LeaderboardEventGemPvpProgressViewData::Load() {
    if (isLoaded)
        return Console::Write(ConsoleKind::Warning, "LeaderboardEventGemPvpProgressViewData data is already loaded. "
                                                    "Shouldn't get here");
    // Kept in a member so that the loader outlives this call.
    loader = std::make_unique<GenericBatchAssetLoader>();
    bool hasAny = false;
    // T follows from the place to fill, so sprites and scene objects share this helper. Empty
    // references are passed to the loader too, but don't set hasAny.
    const auto add = [&]<typename T>(const WeakReference &reference, Ref<T> &place) {
        hasAny |= !reference.IsEmpty();
        // The reference captured here must be to a member, since the callback may run after Load
        // has returned; a local variable would be gone by then.
        loader->AddWeakReferenceWithCallback<T>(reference, {this, [&place](const Ref<T> &loaded) { place = loaded; }});
    };
    add(progressSpriteWeakRef, ProgressSprite);
    add(mepProgressGradientSpriteWeakRef, MepProgressGradientSprite);
    add(mepProgressBackgroundSpriteWeakRef, MepProgressBackgroundSprite);
    add(mepProgressForegroundSpriteWeakRef, MepProgressForegroundSprite);
    add(mepProgressFlagsSpriteWeakRef, MepProgressFlagSprite);
    add(mepProgressCloudsSpriteWeakRef, MepProgressCloudSprite);
    // The two names differ only in their first letter: the lower-case one is the weak reference,
    // the other the loaded sprite.
    add(mepMiddleContainerSprite, MepMiddleContainerSprite);
    add(mepMiddleContainerObjWeakRef, MepMiddleContainerObj);
    add(infoOneSpriteWeakRef, InfoOneSprite);
    add(infoTwoSpriteWeakRef, InfoTwoSprite);
    add(infoThreeSpriteWeakRef, InfoThreeSprite);
    add(infoBottomContainerObjWeakRef, InfoBottomContainerObj);
    add(startPopupBackgroundSpriteWeakRef, StartPopupBackgroundSprite);
    add(badgeProgressImage, BadgeProgressImage);
    add(infoVfxWeakRef, InfoVfxObj);
    if (hasAny)
        loader->Load({this, [this] { isLoaded = true; }});
}

void LeaderboardEventGemPvpProgressViewData::Describe(TypeDescription<LeaderboardEventGemPvpProgressViewData> type) {
    using Self = LeaderboardEventGemPvpProgressViewData;
    // The loaded Refs are left out because Load fills them. The colour is plain data and needs no
    // loading.
    type.Base<DataAsset>()
        .Fields<&Self::progressSpriteWeakRef, &Self::mepProgressGradientSpriteWeakRef,
                &Self::mepProgressBackgroundSpriteWeakRef, &Self::mepProgressForegroundSpriteWeakRef,
                &Self::mepProgressFlagsSpriteWeakRef, &Self::mepProgressCloudsSpriteWeakRef,
                &Self::mepMiddleContainerSprite, &Self::mepMiddleContainerObjWeakRef, &Self::infoOneSpriteWeakRef,
                &Self::infoTwoSpriteWeakRef, &Self::infoThreeSpriteWeakRef, &Self::infoBottomContainerObjWeakRef,
                &Self::startPopupBackgroundSpriteWeakRef, &Self::badgeProgressImage, &Self::infoVfxWeakRef,
                &Self::mepStripesColor>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpProgressViewData, "Tarrowby.LeaderboardEventGemPvpProgressViewData")

}
