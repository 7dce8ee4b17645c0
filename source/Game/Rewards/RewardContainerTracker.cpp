/*
 * Draws a strip of chests, with the opened ones marked, from the reward set data of a popup
 * configuration. RewardContainerTracker::Setup hands each gift its data and remembers the
 * progress, which OpenGift later uses as an index. The opening clip then calls SwitchToOpenSprite,
 * which shows the sprite that the gift's own Setup has stored, so Setup must have run before a
 * chest opens.
 */
#include "Game/Rewards/RewardContainerTracker.h"

#include "Engine/UI/Motion/AnimationExtensions.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Game/Rewards/RewardContainers.h"

namespace Tarrowby {

void RewardContainerTrackerGift::Setup(const IContainerTrackerRewardSetData::ContainerData &data, bool completed) {
    const auto &usual = containerProvider->GetContainerSprites(RewardContainerProvider::ContainerTier::Default);
    // Needed for closed chests too, since the opening clip switches to this sprite later.
    data.SetOpenSprite(openSprite, usual.spriteOpen);
    if (completed)
        data.SetOpenContainerImage(*containerImage, usual.spriteClosed);
    else
        data.SetClosedContainerImage(*containerImage, usual.spriteClosed);
    checkmark->SetActive(completed);
    canvasGroup->SetAlpha(completed ? 0.5f : 1);
}

void RewardContainerTrackerGift::PlayOpenAnimation() {
    Norvex::AnimationExtensions::Play(*animator, *openAnimationClip);
}

void RewardContainerTracker::Setup(const Norvex::PopupConfig &popupConfig) {
    // There are two ways to have no chests: the configuration carries no reward set data, or the
    // data is null or of another kind. Both give a null pointer here and hide the strip.
    const auto *presenting = dynamic_cast<const Norvex::IRewardSetDataPopupConfig *>(&popupConfig);
    const auto chests =
        std::dynamic_pointer_cast<IContainerTrackerRewardSetData>(presenting ? presenting->RewardSetData() : nullptr);
    if (chests)
        Setup(chests->RewardContainerData(), chests->Progress());
    else
        Hide();
}

void RewardContainerTracker::Setup(const std::vector<IContainerTrackerRewardSetData::ContainerData> &giftData,
                                   int32_t progress) {
    // The progress is the number of opened chests and also the index of the next one: at 2, gifts
    // 0 and 1 are drawn as completed and OpenGift plays gift 2.
    currGift = progress;
    if (giftData.size() < 2)
        return Hide();
    // Runs over the gifts in the strip, so chests beyond their number aren't drawn, and gifts
    // without data are switched off.
    for (size_t i = 0; i < gifts.size(); ++i) {
        gifts[i]->Host()->SetActive(i < giftData.size());
        if (i < giftData.size())
            gifts[i]->Setup(giftData[i], int32_t(i) < progress);
    }
}

void RewardContainerTracker::SetupFor(const Value &popupConfig) {
    // The value must hold a PopupConfig, as the result is dereferenced at once.
    Setup(*popupConfig.UnboxShared<Norvex::PopupConfig>());
}

void RewardContainerTracker::Hide() {
    for (const Ref<RewardContainerTrackerGift> &gift : gifts)
        gift->Host()->SetActive(false);
}

void RewardContainerTracker::OpenGift() {
    // Once the progress has reached the number of gifts there is no next one, and nothing plays.
    // The index isn't advanced here; that takes another Setup.
    if (const Ref<RewardContainerTrackerGift> gift = Norvex::Extensions::TryGet(gifts, currGift))
        gift->PlayOpenAnimation();
}

void RewardContainerTrackerGift::Describe(TypeDescription<RewardContainerTrackerGift> type) {
    type.Base<Component>()
        .Fields<&RewardContainerTrackerGift::animator, &RewardContainerTrackerGift::openAnimationClip,
                &RewardContainerTrackerGift::containerImage, &RewardContainerTrackerGift::checkmark,
                &RewardContainerTrackerGift::canvasGroup, &RewardContainerTrackerGift::containerProvider>()
        .Methods<&RewardContainerTrackerGift::PlayOpenAnimation, &RewardContainerTrackerGift::SwitchToOpenSprite>();
}
void RewardContainerTracker::Describe(TypeDescription<RewardContainerTracker> type) {
    // SetupFor goes by the name "Setup" in content files, so renaming the C++ method doesn't
    // affect them, but changing the string does.
    type.Base<Component>()
        .Fields<&RewardContainerTracker::gifts>()
        .Method<&RewardContainerTracker::SetupFor>("Setup")
        .Methods<&RewardContainerTracker::OpenGift, &RewardContainerTracker::Hide>();
}

DESCRIBED_TYPE(RewardContainerTrackerGift, "Tarrowby.RewardContainerTrackerGift")
DESCRIBED_TYPE(RewardContainerTracker, "Tarrowby.RewardContainerTracker")

}
