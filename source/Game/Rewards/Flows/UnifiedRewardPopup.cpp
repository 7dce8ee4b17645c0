/*
 * Hands out the given rewards one at a time. Setup builds the list, prepares the box or the single
 * view, and already fills in the first reward. Display opens the popup, or ends at once if nothing
 * is left to show. Next moves on through currentRewardIndex and closes the popup when
 * GetNextReward returns null. Sprites arrive through asset loads, and boxRequest and iconRequest
 * tell late results from current ones. Closing dispatches the event that tells listeners the popup
 * is done.
 */
#include "Game/Rewards/Flows/UnifiedRewardPopup.h"

#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/Strategies/AirshipRewards.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/RewardStrategy.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

void UnifiedRewardPopup::OnCreated() {
    BasePopup::OnCreated();
    // Kept before a configuration can replace them, so that SetupBoxArt can bring them back for
    // the next one.
    defaultOpenRewardBoxSprite = openRewardBoxImage->Sprite();
    defaultClosedRewardBoxSprite = closedRewardBoxImage->Sprite();
}

// Counts the filtered list, so the answer holds only after Setup has built it.
bool UnifiedRewardPopup::SingleReward() const {
    const auto *box = dynamic_cast<const IUnifiedRewardBoxOverrideConfig *>(&Config());
    return !(box && box->AlwaysShowBox()) && rewardsToDisplay.size() == 1;
}

bool UnifiedRewardPopup::Setup() {
    if (Config().Rewards().empty())
        return false;
    rewardsToDisplay = RewardFlowDataUtil::GetShowableRewards(RewardFlowDataUtil::MergeSameKey(Config().Rewards()));
    // Next takes a null reward as the end of the list, so an entry without one would close the
    // popup early.
    std::erase_if(rewardsToDisplay, [](const auto &entry) { return !entry->Reward; });
    SetupBoxArt();
    claimedItemsAnimator->SetBool("SingleReward", SingleReward());
    claimedItemsAnimator->SetTrigger("Restart");
    openButton->SetActive(!SingleReward());
    claimButton->SetActive(SingleReward());
    mainTitleText->SetText(Services::Translation()->Translate(Config().title));
    subTitleText->SetText(Services::Translation()->Translate(Config().subTitle));
    currentRewardIndex = 0;
    // The first reward is shown right here, which leaves currentRewardIndex at 1. The first call
    // of Next therefore brings the second reward.
    if (const Norvex::RewardModel *first = GetNextReward())
        UpdateTextAndIcon(*first);
    return true;
}

void UnifiedRewardPopup::SetupBoxArt() {
    // Raised once for both sprites, so loads from an earlier configuration can't replace the
    // defaults set here, which also stay if a sprite comes back null.
    ++boxRequest;
    openRewardBoxImage->SetSprite(defaultOpenRewardBoxSprite.Get());
    closedRewardBoxImage->SetSprite(defaultClosedRewardBoxSprite.Get());
    const auto *box = dynamic_cast<const IUnifiedRewardBoxOverrideConfig *>(&Config());
    if (!box)
        return;
    const auto load = [this](const WeakReference &reference, const Ref<Image> &image) {
        LoadSprite(reference, boxRequest, [image](const Ref<Sprite> &sprite) {
            if (sprite)
                image->SetSprite(sprite.Get());
        });
    };
    load(box->OpenedBoxSprite(), openRewardBoxImage);
    load(box->ClosedBoxSprite(), closedRewardBoxImage);
}

void UnifiedRewardPopup::LoadSprite(const WeakReference &reference, const uint32_t &request,
                                    Delegate<void(const Ref<Sprite> &)> show) {
    // Holds on to the request number by reference until the sprite has loaded, so callers must
    // pass a member and not a local. If asked is 3 and the member has moved on to 4, the sprite is
    // dropped.
    const auto onLoaded = [&request, asked = request, show](const Ref<Sprite> &sprite) {
        if (request == asked)
            show(sprite);
    };
    Services::Asset()->Load<Sprite>(reference)->WithValue({this, onLoaded});
}

void UnifiedRewardPopup::Display() {
    // Sends the same event as Close, so listeners waiting for the end also hear of it when nothing
    // was shown.
    if (rewardsToDisplay.empty()) {
        ForceClose();
        return Services::Event()->Dispatch<UnifiedRewardPopupCompleteEvent>();
    }
    backgroundSpinnerAnimation->Play();
    BasePopup::Display();
    Services::Event()->Dispatch<UnifiedRewardPopupDisplayed>();
}

const Norvex::RewardModel *UnifiedRewardPopup::GetNextReward() {
    const bool isLeft = currentRewardIndex < rewardsToDisplay.size();
    // The index stops at the size, so the subtraction below can't go under zero. With three
    // rewards the counts left are 2, 1 and 0, and a further call returns null with 0 again.
    const Norvex::RewardModel *reward = isLeft ? rewardsToDisplay[currentRewardIndex++]->Reward.get() : nullptr;
    if (!SingleReward())
        ShowWhatIsLeft(rewardsToDisplay.size() - currentRewardIndex);
    return reward;
}

void UnifiedRewardPopup::ShowWhatIsLeft(size_t count) const {
    rewardCountText->SetText(std::to_string(count));
    if (rewardCount)
        rewardCount->SetActive(count > 0);
    LabelTextUtility::SetKey(openButtonText, count > 0 ? "next" : "claim");
}

// Timed rewards need a name beside their icon and time, except for hearts. Airships are known by theirs.
static std::string RewardNameKey(const Norvex::RewardModel &reward, const Norvex::IRewardStrategy *strategy) {
    if (dynamic_cast<const AirshipRewardBase *>(strategy)) {
        const Value *airship = reward.FindData("id");
        return std::string(airship && airship->IsText() ? airship->AsText() : "");
    }
    // A missing strategy fails the cast, so DisplayNameKey is never called on null.
    const bool isNamed =
        dynamic_cast<const TimedReward *>(strategy) && reward.Key != UnlimitedRewardsType::UNLIMITED_LIVES;
    return isNamed ? strategy->DisplayNameKey() : "";
}

void UnifiedRewardPopup::UpdateTextAndIcon(const Norvex::RewardModel &reward) {
    rewardItemAmountText->SetText(RewardFormatter::GetRewardAmount(reward, true, false));
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(reward.Key);
    const std::string name = RewardNameKey(reward, strategy);
    if (rewardItemNameText)
        rewardItemNameText->SetText(name.empty() ? "" : Services::Translation()->Translate(name));
    // The increment yields iconRequest itself and not a copy, which LoadSprite needs for its later
    // comparison.
    LoadSprite(strategy ? strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON) : WeakReference(), ++iconRequest,
               Delegate(this, &UnifiedRewardPopup::ShowIcon));
}

// Shows the icon, as wide as all others.
void UnifiedRewardPopup::ShowIcon(const Ref<Sprite> &icon) {
    if (!icon)
        return Console::Error("UnifiedRewardPopup:  Missing Sprite Reference!");
    rewardItemImage->SetSprite(icon.Get());
    // The width stays 1 and the height follows the sprite: 200 by 100 gives a vertical scale of
    // 0.5.
    rewardItemImage->GetTransform()->SetLocalScale({1, icon->Rect().height / icon->Rect().width, 0});
}

void UnifiedRewardPopup::Next() {
    if (!IsOpen() || Hiding())
        return;
    Services::Sound()->PlaySound(rewardFlySoundDefinition.Get(), 0.5f);
    const Norvex::RewardModel *reward = GetNextReward();
    if (!reward)
        return Close();
    UpdateTextAndIcon(*reward);
    claimedItemsAnimator->SetTrigger("Claim");
}

void UnifiedRewardPopup::OnAndroidBackButton() {
    // Once the last reward has been shown, the base class handles the button.
    if (currentRewardIndex < rewardsToDisplay.size() && Services::Popup()->CurrentPopup() == this)
        Next();
    else
        BasePopup::OnAndroidBackButton();
}

void UnifiedRewardPopup::Close() {
    // Keeps a second call during hiding from sending the event again.
    if (!IsOpen() || Hiding())
        return;
    BasePopup::Close();
    Services::Event()->Dispatch<UnifiedRewardPopupCompleteEvent>();
}

void UnifiedRewardPopup::OnHideComplete() {
    // The spinner keeps turning while the popup hides.
    backgroundSpinnerAnimation->Stop();
    BasePopup::OnHideComplete();
}

void UnifiedRewardPopup::Describe(TypeDescription<UnifiedRewardPopup> type) {
    using Self = UnifiedRewardPopup;
    type.Base<BasePopup>()
        .Fields<&Self::claimedItemsAnimator, &Self::mainTitleText, &Self::subTitleText, &Self::openButton,
                &Self::claimButton, &Self::openButtonText, &Self::rewardCount, &Self::rewardCountText,
                &Self::rewardItemImage, &Self::rewardItemAmountText, &Self::rewardItemNameText,
                &Self::openRewardBoxImage, &Self::closedRewardBoxImage, &Self::rewardFlySoundDefinition,
                &Self::backgroundSpinnerAnimation>()
        .Methods<&Self::Next>();
}
DESCRIBED_TYPE(UnifiedRewardPopup, "Tarrowby.UnifiedRewardPopup")

}
