/*
 * Builds a debug page that shows the state of the returning player's gifts, changes it, and
 * previews the reward popup. Most rows are given functions instead of finished values; these look
 * the model up when they are called, so the page follows an event that starts or ends while it is
 * open. Rows that edit an event's numbers go through AddNumber, which reads and writes only while
 * an event is active. The popup preview uses sample data and needs neither a model nor an event.
 */
#include "Game/Retention/LapsedPlayerV2AchievementModel.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/Rewards/RewardPreviewTool.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Conversion.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// Shows and changes the gifts for a player who comes back.
class LapsedPlayerV2Widget final : public RewardPreviewTool {
public:
    LapsedPlayerV2Widget() : RewardPreviewTool("LapsedPlayerV2RewardFlowDebug") {}
    void BindOrGenerateUI(DebugForm &page) override;
    static void Describe(TypeDescription<LapsedPlayerV2Widget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Achievement/LapsedPlayerV2"});
    }

private:
    using Gifts = LapsedPlayerV2AchievementModel;

    static constexpr std::string_view UNAVAILABLE = "Unavailable";

    // A model can exist without an event, so callers get null in both cases and need only one
    // check.
    static Gifts *FindActive() {
        Gifts *gifts = FindFeature<Gifts>();
        return gifts && gifts->IsActive() ? gifts : nullptr;
    }
    // Returns a function for a row's text: what `read` makes of the model, or `without` if there is no model.
    template <typename Read>
    static auto Tell(Read read, std::string_view without = UNAVAILABLE) {
        // Both values are captured by copy because the row calls the function long after Tell has
        // returned. `without` is only a view, so its text has to live as long as the page; string
        // literals and UNAVAILABLE do.
        return [read, without] {
            const Gifts *gifts = FindFeature<Gifts>();
            // `read` may return a literal, a view or a string. Converting both branches gives the
            // function a single return type.
            return gifts ? std::string(read(*gifts)) : std::string(without);
        };
    }
    static std::string NextSequence(const Gifts &gifts);
    static std::string Cooldowns(const Gifts &gifts);
    // Adds a row for a number that only an active model has.
    template <typename Read, typename Write>
    static void AddNumber(const DebugForm &page, std::string_view caption, const std::string &name, Read read,
                          Write write);
    void TestRewardPopup();

    bool autoOpen = false;
    int32_t giftNumber = 3;
};
DESCRIBED_TYPE(LapsedPlayerV2Widget, "Tarrowby.LapsedPlayerV2Widget")

void LapsedPlayerV2Widget::BindOrGenerateUI(DebugForm &page) {
    // Both settings go back to their defaults whenever the page is built, so values from an
    // earlier visit don't linger.
    autoOpen = false;
    giftNumber = 3;
    const DebugRowOptions refresh{.then = AfterEdit::Refresh};
    const auto gifts = page.First<Gifts>();
    page.Text(Tell(
        [](const Gifts &model) {
            return Format("Model: {0} ({1}) Multiconfig: {2}", model.Id(),
                          model.IsActive() ? "Active: " + model.SequenceId() : "Inactive", model.IsMultiConfig());
        },
        "No Lapsed Player V2 Model Found"));
    // This text is computed only once, and isn't updated like the others.
    page.Text(Tell([](const Gifts &model) {
        // The model reports -1 days without an event, so activity is checked first and "N/A" is
        // shown instead.
        return "Days Since Start: " + (model.IsActive() ? ToText(model.DaysSinceEventStart()) : "N/A");
    })());
    page.Text(Tell(&NextSequence));
    page.Text(Tell(&Cooldowns, "Cooldowns: N/A"));
    gifts.Button("Clear Cooldowns", &Gifts::DebugClearCooldowns, refresh);

    // The buttons below keep this row and read its number when they are pressed, so they use what
    // the tester has entered by then, not the initial 14.
    const DebugRow days = page.Number("Simulated Lapsed Days", 14, {.name = "lapsedDaysTF"});
    // The fixed caption is empty because the real one is computed from the model. The refresh
    // after each press lets all the captions follow the new state, for example from "Try Force
    // Start" to "Try Start New".
    const auto addStep = [&gifts](std::string name, auto press, auto caption) {
        gifts.Button("", press, {.name = std::move(name), .then = AfterEdit::Refresh, .caption = Tell(caption)});
    };
    addStep(
        "forceStartButton", [days](Gifts &model) { model.DebugForceStart(days.Number()); },
        [](const Gifts &model) { return model.IsActive() ? "Try Start New" : "Try Force Start"; });
    // Expiry through another absence is offered only for an event without a timer, since a timed
    // one ends by its clock.
    addStep(
        "tryExpireButton", [days](Gifts &model) { model.DebugTryExpire(days.Number()); },
        [](const Gifts &model) { return model.IsActive() && !model.UseEventTimer() ? "Try Expire" : UNAVAILABLE; });
    addStep("forceEndButton", &Gifts::DebugForceEnd,
            [](const Gifts &model) { return model.IsActive() ? "Force End" : UNAVAILABLE; });

    // The write function returns whether it took the number. Zero is valid, for a player who has
    // spent nothing, while a negative number leaves the model unchanged.
    AddNumber(page, "Lifetime Spend At Event Start", "lifetimeSpendTF", &Gifts::LifetimeDollarsSpentAtEventStart,
              [](Gifts &model, int32_t dollars) {
                  if (dollars >= 0)
                      model.DebugSetLtv(dollars);
                  return dollars >= 0;
              });
    AddNumber(page, "Gifts Earned", "rewardsEarnedTF", &Gifts::RewardsEarned, [](Gifts &model, int32_t count) {
        // The count is also the index of the next gift, so it has to stay below the number of
        // gifts. With 5 gifts, 0 to 4 are accepted and 5 is refused, which keeps at least one gift
        // to claim.
        const bool isPossible = count >= 0 && count < model.NumRewards();
        if (isPossible)
            model.SetRewardsEarned(count);
        return isPossible;
    });
    // This and the next button move only the time of the last claim, so the gift becomes due by
    // the model's ordinary rules and the number of gifts earned stays as it is. The second one
    // sets that time to 61 seconds less than a day ago.
    gifts.Button("Skip to Next Gift", &Gifts::SetLastRewardEarnedToYesterday);
    gifts.Button("Skip to 1 min Until Next Gift ", &Gifts::DebugSetNextGiftTo1MinFromNow);

    page.Button("Test Reward Popup", [this] { TestRewardPopup(); });
    page.Switch("Auto Open", [this] { return autoOpen; }, [this](bool does) { autoOpen = does; });
    // The lower limit matters to TestRewardPopup, which uses the number as the count of boxes and
    // needs at least one to open.
    page.Number(
        "Test Reward Popup Gift #", [this] { return giftNumber; }, [this](int32_t number) { giftNumber = number; },
        {.name = "rewardPopupGiftNumberTF", .from = 1, .to = 7});
}

std::string LapsedPlayerV2Widget::NextSequence(const Gifts &gifts) {
    if (gifts.IsActive())
        return "N/A (Sequence Currently Active)";
    // The model gives a duration. It is added to the current time to show the moment as well, so
    // 3600 appears as a timestamp one hour ahead and as the time left.
    const int64_t seconds = gifts.TimeUntilNextSequenceEligibleSeconds();
    return Format("Next Sequence Start: {0} ({1} from now)", TimeFormat::NowCached() + seconds,
                  TimeFormat::SecondsToStandardizedHumanReadable(seconds));
}

std::string LapsedPlayerV2Widget::Cooldowns(const Gifts &gifts) {
    std::vector<std::string> lines;
    for (const auto &[sequence, stored] : gifts.DebugGetCooldowns()) {
        // The dictionary holds untyped values, so each end time is converted before the
        // subtraction. The difference is negative for a cooldown that is over but still stored,
        // hence the formatter that also covers ended times.
        const auto end = Convert<int64_t>(stored);
        lines.push_back(Format("{0}: Until {1} ({2} left!)", sequence, end,
                               TimeFormat::SecondsToStdHumanReadableWithEnded(end - TimeFormat::NowCached())));
    }
    return lines.empty() ? "Cooldowns: None" : "Cooldowns:\n" + Join("\n", lines);
}

// `read` may be a pointer to a member function or a lambda, which is why it is called through
// std::invoke. The row shows -1 while no event is active.
template <typename Read, typename Write>
void LapsedPlayerV2Widget::AddNumber(const DebugForm &page, std::string_view caption, const std::string &name,
                                     Read read, Write write) {
    page.Number(
        caption,
        [read]() -> int32_t {
            const Gifts *gifts = FindActive();
            return gifts ? std::invoke(read, *gifts) : -1;
        },
        // If the event has ended meanwhile, the row says so.
        [write](int32_t number) {
            Gifts *gifts = FindActive();
            // Without an event the input counts as accepted although nothing is written. The row
            // then refreshes itself by its own name and shows -1; a number that `write` refuses
            // returns false instead.
            return !gifts || write(*gifts, number);
        },
        {.name = name, .refreshes = {name}});
}

void LapsedPlayerV2Widget::TestRewardPopup() {
    // About half of the boxes count as opened before this one. For gift number 3 that is 1, so the
    // popup presents the second of three gifts and 3 - 1 - 1 = 1 is left after it. For gift number
    // 1 both values are 0.
    const int32_t opened = giftNumber / 2;
    const auto data = std::make_shared<ContainerTrackerRewardSetData>();
    data->containerScreenTitleTextKey = data->rewardsScreenTitleTextKey = "lapsedv2_banner_name";
    data->alwaysUseContainer = true;
    data->autoOpen = autoOpen;
    data->vfxOverride = RewardSetData::VFXLevel::Large;
    data->SetProgress(opened);
    // The entries are default ones, as no real sequence supplies pictures here; only their number
    // matters.
    data->SetRewardContainerData(std::vector<Gifts::ContainerData>(size_t(giftNumber)));
    Gifts::SetSubtitleData(*data, opened, giftNumber, giftNumber - opened - 1);
    const auto config = std::make_shared<MajorRewardFlowPopupConfig>();
    config->type = CanvasViewType::MAJOR_REWARD_FLOW_WITH_CONTAINER_TRACKER_POPUP;
    config->SetRewardSetData(data);
    const RewardModel rewards[] = {{"RainbowCakeBooster", 3}, {"RainbowCakeBooster", 3}, {"UnlimitedRainbow", 120}};
    ShowPopup(config, rewards);
}

}
