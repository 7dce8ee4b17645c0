/*
 * Drives the event's badge from its model: the ribbon and border colour for a running bonus, and
 * the list of notices that slide out of it. Each notice carries its own condition, evaluated when
 * the list is built, and some carry an action that marks them as shown in the model. The last
 * chance notice is also started directly from UpdateProgress, once for each badge object.
 */
#include "Game/EventKit/Badges/SmallGameBadge.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// The badge of the Cupcake Window: it counts pots, and has a ribbon while a bonus runs.
class ColorScrambleBadge final : public StandardEventModelBadge<ColorScrambleGemModel, SmallGameBadgeWithNotices> {
public:
    static void Describe(TypeDescription<ColorScrambleBadge> type) {
        type.Base<SmallGameBadgeWithNotices>()
            .Fields<&ColorScrambleBadge::bonusUI, &ColorScrambleBadge::bonusBorderColor>();
    }

protected:
    std::string GetAnalyticsItemID() const override { return "Rovoda Zazoziv_Ui_Badge"; }
    void ShowExtras() override {
        const ColorScrambleGemModel *colors = EventModel();
        const bool hasBonus = colors && State() == PROGRESS && colors->HasActivatedBonuses();
        bonusUI->SetActive(hasBonus);
        view->SetBottomContainerBorderColor(hasBonus ? bonusBorderColor : Color::White);
    }
    void UpdateProgress() override {
        SmallGameBadgeWithNotices::UpdateProgress();
        // The first time, the badge shows this notice at once. Later it comes in turn with the others.
        if (IsSliderPlayable(lastChance) && !std::exchange(hasToldLastChance, true))
            PlaySlideOut(std::string(lastChance), SlidesInLater());
    }
    void UpdateTimer(int64_t timeLeft) override {
        // A bonus can run out while the badge's state stays the same, so the ribbon is checked
        // again with the timer.
        ShowExtras();
        SmallGameBadgeWithNotices::UpdateTimer(timeLeft);
    }

    std::vector<Notice> Notices() const override {
        ColorScrambleGemModel *colors = EventModel();
        if (!colors)
            return {};
        // The last chance isn't tied to PROGRESS, as it may come after the event's end. It also
        // suppresses the "pick now" notice, so the two don't compete.
        const bool isPlaying = State() == PROGRESS, hasLastChance = colors->CanShowLastChanceSlider();
        // The actions capture the model's plain pointer, so the list mustn't be used after the
        // model is gone.
        return {
            {"colorScrambleStarted", "all_started", BadgeSliderSkin::PURPLE,
             State() == START && colors->CanShowStartSlider(), [colors] { colors->SetStartSliderShown(true); }},
            {"colorScramblePickNow",
             "voridizevur_pickNow",
             BadgeSliderSkin::GREEN,
             isPlaying && !hasLastChance && colors->CanShowPickNowSlider(),
             {}},
            {lastChance, "pb_last_chance", BadgeSliderSkin::RED, hasLastChance, {}},
            {"colorScrambleBonusEnding", "bw_slider_bonuslowtime", BadgeSliderSkin::PURPLE,
             isPlaying && colors->CanShowBonusEndingSlider(), [colors] { colors->MarkBonusEndingSliderShown(); }},
            {"colorScrambleBonusEnded", "bw_slider_bonusend", BadgeSliderSkin::PURPLE,
             isPlaying && colors->CanShowBonusEndedSlider(), [colors] { colors->MarkBonusEndedSliderShown(); }},
        };
    }

private:
    // UpdateProgress and Notices both use this name. It has to be the same in both for the direct
    // call to play the listed notice.
    static constexpr std::string_view lastChance = "colorScrambleLastChance";

    Ref<SceneObject> bonusUI;
    Color bonusBorderColor;
    // Set only once the notice is playable, because the && in UpdateProgress stops before the
    // exchange otherwise. A new badge starts with false again.
    bool hasToldLastChance = false;
};
DESCRIBED_TYPE(ColorScrambleBadge, "Tarrowby.ColorScrambleBadge")

}
