/*
 * Keeps the map badge in step with the bank's model. Activate looks up the model by id and sets up
 * the view; from then on the ticker updates the time, and a refresh event redraws the view and
 * plays the coins. Both halves share the model's BadgePreviousCoins: SetupView draws the piggy at
 * that older amount, and PlayBadgeAnims flies in the difference and then raises the number, so
 * SetupView has to run first. Leave ends the ticker, the slider and the event subscriptions.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPopupConfigs.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"
#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Map/Badges/StandardBadgeSliderController.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

// The bank's badge on the map: a piggy, which grows as the bank fills, and the number of coins. Coins that were added
// since the badge was last seen fly in.
class PiggyBankQuestBadge final : public AbstractBadgeWithId,
                                  public IBadgeAnimation,
                                  public BadgeWithStandardSlider,
                                  public ICategoryAndStateProvider {
    using Self = PiggyBankQuestBadge;

public:
    // Passed as a number to the animator's parameter "size", so the order must agree with the
    // animator.
    enum Size : int32_t { SMALL_PIGGY, MEDIUM_PIGGY, LARGE_PIGGY };

    void Activate() override;
    void Deactivate() override {
        Leave();
        AbstractBadgeWithId::Deactivate();
    }
    void Show() override;
    void DispatchShowedTrackingEvent() override;

    // --- Map animations ---
    bool ValidateCanAnimate() const override { return bool(model); }
    float GetAnimationTime() const override {
        const auto &times = Services::Config()->Get<SmallFeatureConfig>()->cooldownConstants;
        // Without the constants, or with their switch off, the time is a fixed 1.7 seconds. A
        // negative duration counts as 0.
        return times && times->useDynamicMapBadgeTimeout ? std::max(badgeAnimationDuration, 0.f) : 1.7f;
    }
    void PlayMapAnimations() override { PlayBadgeAnims(); }

    // --- Notices ---
    std::vector<std::string> SliderIds() const override {
        return {std::string(NEW_OFFER), std::string(LAST_CHANCE), std::string(BUY_NOW)};
    }
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;

    std::string Category() const override { return "badge"; }
    std::string State() const override {
        return model ? model->GetAnalyticState() : std::string(PiggyBankQuestModel::DefaultAnalyticState);
    }

    static void Describe(TypeDescription<Self> type);

protected:
    void OnDestroyed() override {
        Leave();
        AbstractBadgeWithId::OnDestroyed();
    }

private:
    static constexpr std::string_view NEW_OFFER = "piggyBankNewOffer";
    static constexpr std::string_view LAST_CHANCE = "piggyBankLastChance";
    static constexpr std::string_view BUY_NOW = "piggyBankBuyNow";

    void SetupView();
    void UpdateTimerText();
    void PlayBadgeAnims();
    void RefreshBadge() {
        SetupView();
        PlayBadgeAnims();
    }
    // Called by both Deactivate and OnDestroyed, so it can run twice for the same badge.
    void Leave() {
        SecondTicker::Leave({this, &Self::UpdateTimerText});
        if (sliderController)
            sliderController->Cleanup();
        handlers.Remove();
    }

    Ref<StandardBadgeView> view;
    Ref<Animator> animator;
    // In seconds.
    float badgeAnimationDuration = 1.7f;
    Ref<Image> banner;
    Color bannerColorDefault, bannerColorOnLowTime;
    Ref<StandardizedBadgeTweenController> tweenController;
    Ref<Sprite> tweenSprite;
    Ref<Label> coinAddText;

    // Null if no bank has this badge's id. The methods that read it test for that first.
    Ref<PiggyBankQuestModel> model;
    BusHandlers handlers;
};

void PiggyBankQuestBadge::Activate() {
    if (id.empty())
        return;
    const ServiceRef<IQuestModelManager> quests;
    // A quest of another kind under this id also gives null, and the badge then shows only the
    // ended text.
    model = quests ? dynamic_cast<PiggyBankQuestModel *>(quests->GetById(id)) : nullptr;
    AbstractBadgeWithId::Activate();
    // Drops earlier subscriptions, so that a second activation does not handle each event twice.
    handlers.Remove();
    // Loading the world only redraws the badge, and the new coins wait for PlayMapAnimations. The
    // refresh event below plays them at once.
    handlers.Add<LoadWorld>(this, &Self::SetupView);
    handlers.Add<RefreshPiggyBankBadge>(this, &Self::RefreshBadge);
    SetupView();
}

void PiggyBankQuestBadge::SetupView() {
    tweenController->ResetTween();
    // Has to come before UpdateTimerText, which leaves the ticker again if the bank is over. In
    // the other order an ended badge would go on ticking.
    SecondTicker::Follow({this, &Self::UpdateTimerText});
    UpdateTimerText();
    if (!model)
        return;
    view->SetLayout({.HasPip = !model->HasSeenBadge()});
    // The number jumps to the present amount at once, even while the piggy still has its older
    // size.
    view->SetMainIconTextText(model->HasMetMaxCoins() ? "FULL" : ToText(model->CurrentCoins()));
    // The bank may hold less than the badge showed last, for example 0 after 300. Taking the lower
    // number lets the next coins count as a gain again.
    const int32_t shown = std::min(model->CurrentCoins(), model->BadgePreviousCoins());
    model->SetBadgePreviousCoins(shown);
    // Until the coins fly in, the piggy has the size that the player has seen last.
    animator->SetTrigger("reset");
    // The maximum is tested first. With a minimum of 500 and a maximum of 1000, 499 coins give the
    // small piggy, 500 the medium and 1000 the large one.
    animator->SetInteger("size", shown >= model->MaxCoins()   ? LARGE_PIGGY
                                 : shown >= model->MinCoins() ? MEDIUM_PIGGY
                                                              : SMALL_PIGGY);
}

void PiggyBankQuestBadge::UpdateTimerText() {
    const std::string ended = EndedText("Badge_end");
    if (!model || !model->IsActive()) {
        view->SetBottomContainerText(ended);
        // Leaving the ticker first means that the end is announced below once, and not again at
        // each tick.
        SecondTicker::Leave({this, &Self::UpdateTimerText});
        if (!model)
            return;
        ServiceRef<QuestStateController>()->Check();
        Services::Event()->Dispatch<CheckMapBadges>();
        return;
    }
    banner->SetColor(model->IsOnLowTime() ? bannerColorOnLowTime : bannerColorDefault);
    // Counts down to the start of the last chance, not to the end of the bank. After that start
    // the value stays at 0.
    const int64_t left = model->TimeUntilLastChance();
    view->SetBottomContainerText(
        TimeFormat::HasEnded(left) ? ended : TimeFormat::MillisecondsToStandardizedHumanReadable(left));
}

void PiggyBankQuestBadge::PlayBadgeAnims() {
    const int32_t before = model ? model->BadgePreviousCoins() : 0;
    if (!model || before >= model->CurrentCoins())
        return;
    const int32_t gain = model->CurrentCoins() - before;
    coinAddText->SetText("+" + ToText(gain));
    tweenController->TweenFlyOffs(gain, {this, [this] { animator->Play("Coin_Small", 0, 0); }}, {}, tweenSprite.Get());
    // Looks for limits crossed by this gain. With limits of 500 and 1000, going from 400 to 1000
    // crosses both and plays "doubleIncrease", 400 to 700 or 600 to 1000 plays "increase", and 100
    // to 300 plays neither.
    const bool isNowFull = model->HasMetMaxCoins() && before < model->MaxCoins();
    const bool isNowForSale = model->HasMetMinCoins() && before < model->MinCoins();
    if (isNowFull && isNowForSale)
        animator->SetTrigger("doubleIncrease");
    else if (isNowFull || isNowForSale)
        animator->SetTrigger("increase");
    // Raised last, since the tests above need the old amount. A second call then finds no gain and
    // returns early.
    model->SetBadgePreviousCoins(model->CurrentCoins());
}

bool PiggyBankQuestBadge::IsSliderPlayable(std::string_view sliderId) const {
    // Decided before the age check, so the notice of a new bank also reaches players known to be
    // under age. The two notices below, which urge the player to buy, do not.
    if (sliderId == NEW_OFFER)
        return model && !model->HasSeenBadge();
    if (!model || IAgeGateService::IsKnownToBeUnderAge())
        return false;
    return (sliderId == LAST_CHANCE && model->IsPastLastChanceStart()) ||
           (sliderId == BUY_NOW && model->HasMetMaxCoins());
}
void PiggyBankQuestBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    const auto say = [](std::string_view key) { return Services::Translation()->Translate(key); };
    // An id that matches none of the three notices slides out with an empty text on the purple
    // skin.
    std::string text;
    int32_t skin = BadgeSliderSkin::PURPLE;
    if (sliderId == NEW_OFFER) {
        text = say("pb_tab_new");
    } else if (sliderId == LAST_CHANCE) {
        text = say("pb_last_chance");
        skin = BadgeSliderSkin::RED;
    } else if (sliderId == BUY_NOW) {
        text = say("pb_tab_full");
        skin = BadgeSliderSkin::GREEN;
    }
    sliderController->SlideOut(text, skin, hudArea == HudArea::RIGHT, std::move(onComplete));
}

void PiggyBankQuestBadge::Show() {
    // Puts away a notice that is still out before the popup opens.
    sliderController->QuickHide();
    const auto config = std::make_shared<PiggyBankPopupConfig>();
    config->ID = id;
    config->AnalyticsSource = DEFAULT_ANALYTICS_SOURCE;
    config->OpenedFromBadge = true;
    Services::Popup()->DisplayImmediate(config);
}
void PiggyBankQuestBadge::DispatchShowedTrackingEvent() {
    AppItemShowedEvent event;
    event.itemID = "PiggyBank_Badge";
    event.category = Category();
    event.state = State();
    Services::Event()->Dispatch(event);
}

void PiggyBankQuestBadge::Describe(TypeDescription<Self> type) {
    type.Base<AbstractBadgeWithId>()
        .Fields<&Self::view, &Self::sliderController, &Self::animator, &Self::badgeAnimationDuration, &Self::banner,
                &Self::bannerColorDefault, &Self::bannerColorOnLowTime, &Self::tweenController, &Self::tweenSprite,
                &Self::coinAddText>();
}
DESCRIBED_TYPE(PiggyBankQuestBadge, "Tarrowby.PiggyBankQuestBadge")

}
