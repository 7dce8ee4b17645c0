/*
 * Fills three welcome items for the climb event: a regular one, an advert for the champions' climb
 * and a featured one. Each calls its base class's Bind first and then passes the climb to its
 * component driver, if it has both. The regular and featured items take title, levels to go and
 * pictures from the climb's current tier, choosing between a champions' look and a base look that
 * a seasonal theme may replace. The tier is looked up again in each method, so a tier that has
 * changed or gone is noticed at the next call.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// With a goal of 7 and a streak of 5, 2 levels are left.
static int32_t LevelsLeftOf(const IBiscaneClimbSubQuestModel &tier) {
    return tier.WinStreakGoal() - tier.CurrentWinStreakCount();
}

// Accepts null, so that callers can pass the result of a model cast without a check of their own.
static IBiscaneClimbSubQuestModel *TierOf(const IBiscaneClimbQuestModel *climb) {
    return climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
}

// Replaces the picture by the theme's seasonal one, if there is a theme. Not for the champions' climb.
static void ShowSeason(const Target &item, const Ref<Image> &image, Ref<Sprite> BiscaneClimbThemeData::*sprite) {
    // The lambda copies the image reference and the member pointer, so it doesn't depend on this
    // function's locals. The member pointer names the sprite to take from the theme, which lets
    // two items share this code with different pictures.
    DressClimb(item, [image, sprite](const BiscaneClimbThemeData &theme) {
        if (image)
            image->SetSprite((theme.*sprite).Get());
    });
}

class BiscaneClimbWelcomeItem final : public WelcomeEventItem {
    using Self = BiscaneClimbWelcomeItem;

public:
    void Bind() override {
        WelcomeEventItem::Bind();
        if (Climb() && climbDriver)
            climbDriver->SetupComponents(Climb());
    }
    // Passes the whole climb rather than the current tier, so the popup opens even when no tier is
    // current.
    void OnInfoClick() override {
        if (Climb())
            ShowClimbPopup<BiscaneClimbInfoPopupConfig>(*Climb());
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>()
            .Fields<&Self::climbDriver, &Self::championBackgroundSprite, &Self::baseTiersBackgroundSprite>();
    }

private:
    IBiscaneClimbQuestModel *Climb() const { return ModelAs<IBiscaneClimbQuestModel>(); }

    void BindTitleText() override {
        if (const auto *tier = TierOf(Climb()))
            ShowText(eventTitle, ClimbTitle(*tier));
        else
            WelcomeEventItem::BindTitleText();
    }
    // Without a tier the banner text is left as it is; unlike the title, it has no fallback to the
    // base class.
    void BindDescriptionText() override {
        if (const auto *tier = TierOf(Climb()))
            ShowText(bannerText, LevelsToGo(LevelsLeftOf(*tier)));
    }
    void BindBackgroundSprite() override {
        const auto *tier = TierOf(Climb());
        if (!tier)
            return WelcomeEventItem::BindBackgroundSprite();
        const bool isChampion = tier->SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
        if (!backgroundImage)
            return;
        // The plain sprite goes in first and the seasonal one may then replace it. The other way
        // round, the plain sprite would overwrite the season; without a theme it simply stays.
        backgroundImage->SetSprite((isChampion ? championBackgroundSprite : baseTiersBackgroundSprite).Get());
        Switch(backgroundImage, true);
        if (!isChampion)
            ShowSeason(*this, backgroundImage, &BiscaneClimbThemeData::welcomeItemSeasonalBgSprite);
    }

    void UpdateTimerOnSecond() override {
        const auto *tier = TierOf(Climb());
        if (!tier)
            return WelcomeEventItem::UpdateTimerOnSecond();
        // Must come before RemainingOf, which switches the timer off again in states that have no
        // countdown. Because this runs on every update, the timer comes back by itself once the
        // tier enters a timed state.
        Switch(eventTimer, true);
        ShowText(eventTimer, TimeLeftInClimb(RemainingOf(*tier)));
    }
    // The time left until the tier's present state ends, in milliseconds.
    int64_t RemainingOf(const IBiscaneClimbSubQuestModel &tier) const {
        using enum EventTaskState;
        // Each timed state has its own pair of start and length: the lock, the opt-in window or
        // the task. Mixing the pairs would count down to the wrong moment.
        switch (tier.CurrentModelTaskState()) {
        case Locked:
            return RemainingInClimb(tier.CurrentLockedStartedVal(), tier.LockedVal());
        case NotStarted:
            return RemainingInClimb(tier.CurrentOptInStartedVal(), tier.OptInVal());
        case InProgress:
            return RemainingInClimb(tier.CurrentTaskStartedVal(), tier.TaskVal());
        // Yields 0 but leaves the timer switched on, unlike the default case.
        case Prerequisite:
            return 0;
        // Reached by states such as Won, Lost and Invalid, which have no end to count down to. The
        // caller still writes a text for the 0, into a timer that is now switched off.
        default:
            Switch(eventTimer, false);
            return 0;
        }
    }

    Ref<BiscaneClimbComponentDriver> climbDriver;
    Ref<Sprite> championBackgroundSprite;
    Ref<Sprite> baseTiersBackgroundSprite;
};
DESCRIBED_TYPE(BiscaneClimbWelcomeItem, "Tarrowby.BiscaneClimbWelcomeItem")

// Announces the event's second climb, that of the champions. The item's model is the first climb; Climb() returns the
// whole event.
class BiscaneClimbChampionAdWelcomeItem final : public WelcomeEventItem {
public:
    void Bind() override {
        WelcomeEventItem::Bind();
        if (Climb() && climbDriver)
            climbDriver->SetupComponents(Climb());
    }
    // Does nothing while input is blocked or when the tier has no parent climb.
    void OnPointerClick(PointerEvent &) override {
        if (!IsInputBlocked() && Climb())
            ShowClimbPopup<BiscaneClimbChampionAdPopupConfig>(*Climb());
    }

    static void Describe(TypeDescription<BiscaneClimbChampionAdWelcomeItem> type) {
        type.Base<WelcomeEventItem>().Fields<&BiscaneClimbChampionAdWelcomeItem::climbDriver>();
    }

private:
    // The model here is a single tier, so a cast to the whole climb would not do; the parent has
    // to be fetched from it. Null if the model isn't a tier or has no parent.
    IBiscaneClimbQuestModel *Climb() const {
        const auto *tier = ModelAs<IBiscaneClimbSubQuestModel>();
        return tier ? tier->ParentQuestModel() : nullptr;
    }
    void UpdateTimerOnSecond() override {
        // The time shown is that until the champions' climb arrives, which the whole climb
        // supplies as finished text.
        if (Climb())
            ShowText(eventTimer, Climb()->GetHumanReadableChampionClimbArrivesInTime());
        else
            WelcomeEventItem::UpdateTimerOnSecond();
    }

    Ref<BiscaneClimbComponentDriver> climbDriver;
};
DESCRIBED_TYPE(BiscaneClimbChampionAdWelcomeItem, "Tarrowby.BiscaneClimbChampionAdWelcomeItem")

class BiscaneClimbWelcomeFeaturedEventItem final : public WelcomeFeaturedEvent {
    using Self = BiscaneClimbWelcomeFeaturedEventItem;

public:
    void Bind() override {
        WelcomeFeaturedEvent::Bind();
        if (auto *climb = ModelAs<IBiscaneClimbQuestModel>(); climb && climbDriver)
            climbDriver->SetupComponents(climb);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedEvent>()
            .Fields<&Self::climbDriver, &Self::championBackgroundColor, &Self::baseTiersBackgroundColor,
                    &Self::championForegroundSprite, &Self::baseTiersForegroundSprite>();
    }

private:
    const IBiscaneClimbSubQuestModel *Tier() const { return TierOf(ModelAs<IBiscaneClimbQuestModel>()); }
    // Requires a current tier, as the pointer is used without a check. The callers test Tier()
    // first.
    bool IsChampion() const { return Tier()->SubQuestModelType() == BiscaneClimbSubQuestType::Champion; }

    // Without a tier the title keeps its text, and the base class isn't called.
    void BindTitleText() override {
        if (Tier() && eventTitle)
            eventTitle->SetText(ClimbTitle(*Tier()));
    }
    void BindDescriptionText() override {
        if (!Tier() || !eventDescription)
            return;
        const int32_t left = LevelsLeftOf(*Tier());
        // Exactly 1 has a key of its own for the singular. Other numbers, 0 included, use the
        // general key with the number as its argument.
        eventDescription->SetText(
            Services::Translation()->Translate(left == 1 ? "all_1_level_to_go" : "all_x_levels_to_go", left));
    }
    void BindBackgroundImage() override {
        if (Tier() && backgroundImage)
            backgroundImage->SetColor(IsChampion() ? championBackgroundColor : baseTiersBackgroundColor);
    }
    void BindForegroundImage() override {
        if (!Tier() || !eventImage)
            return;
        // Set before ShowSeason, so that the seasonal picture wins when there is a theme.
        eventImage->SetSprite((IsChampion() ? championForegroundSprite : baseTiersForegroundSprite).Get());
        if (!IsChampion())
            ShowSeason(*this, eventImage, &BiscaneClimbThemeData::welcomeFeaturedEventItemSeasonalBgSprite);
    }

    Ref<BiscaneClimbComponentDriver> climbDriver;
    Color championBackgroundColor = Color::White;
    Color baseTiersBackgroundColor = Color::White;
    Ref<Sprite> championForegroundSprite;
    Ref<Sprite> baseTiersForegroundSprite;
};
DESCRIBED_TYPE(BiscaneClimbWelcomeFeaturedEventItem, "Tarrowby.BiscaneClimbWelcomeFeaturedEventItem")

}
