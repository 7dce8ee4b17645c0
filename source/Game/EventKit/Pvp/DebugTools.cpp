/*
 * Builds pages of the debug menu that act on competitions in two ways. Some controls write
 * straight into the shared settings of BasicPVPModel::Testing(). Others act on the live controller
 * or models, which are looked up when needed, and do so only when a button is pressed. Until then,
 * the numbers chosen for them live in small shared integers that belong to the page's callbacks.
 */
#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/TestRivals.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"

// Testers' tools for competitions: simulated rivals, offers, a rising rank and final rewards. Nothing that they change
// is stored.
namespace Tarrowby {

using PvpSettings = BasicPVPModel::TestSettings;

// Adds a slider. Its number has no effect until a button uses it.
static std::shared_ptr<int32_t> AddChosenNumber(const DebugForm &page, std::string_view caption, int32_t from,
                                                int32_t to) {
    // The number is on the heap because the slider's callbacks outlive this call. They and the
    // caller's button share the one integer, so the button reads the latest choice.
    const auto chosen = std::make_shared<int32_t>(from);
    page.Slider(
        caption, [chosen] { return *chosen; }, [chosen](int32_t number) { *chosen = number; },
        {.from = double(from), .to = double(to)});
    return chosen;
}

// One class serves three inputs. The field debugInputNumberType holds the key of the setting to
// edit, such as "scoreSpread", and nothing in the class assigns it, so it has to stay listed in
// Describe.
class PVPBaseScoreDebugWidget final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        using Types = BasicPVPModel::DebugWidgetInputNumberType;
        // Each row ties a key to a caption and to the member of TestSettings that it edits. Only
        // the number of test players has a fourth value, MAX_TEST_PLAYERS, which is read when the
        // page is built.
        AddRivalNumber<PvpSettings>(
            page, &BasicPVPModel::Testing, debugInputNumberType,
            {{Types::BASE_SCORE, "First test player's score", &PvpSettings::BASE_SCORE_TEST_PLAYERS},
             {Types::SCORE_SPREAD, "Points between test players", &PvpSettings::SCORE_SPREAD_TEST_PLAYERS},
             {Types::NUM_TEST_PLAYERS, "Number of test players", &PvpSettings::NUMBER_TEST_PLAYERS,
              double(BasicPVPModel::Testing().MAX_TEST_PLAYERS)}});
    }

    static void Describe(TypeDescription<PVPBaseScoreDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&PVPBaseScoreDebugWidget::debugInputNumberType>();
    }

private:
    std::string debugInputNumberType;
};
DESCRIBED_TYPE(PVPBaseScoreDebugWidget, "Tarrowby.PVPBaseScoreDebugWidget")

CANVAS_TOOL(PVPToggleFakePlayersDebugWidget) {
    AddRivalSwitch(page, "Test players", &BasicPVPModel::Testing, &PvpSettings::ENABLE_TEST_PLAYERS);
}

// Has no effect, and is always off: the backend says which events there are.
CANVAS_TOOL(PVPToggleForceEventsRemovalDebugWidget) {
    page.Switch("Force the removal of events (no effect)", [] { return false; }, [](bool) {});
}

// Returns a form for the running competitions. While there are none, it shows a message in place of its rows.
static DebugFormOf<Norvex::IPVPController> RunningCompetitions(const DebugForm &page) {
    const auto find = [] {
        // A missing controller and one without events are treated alike: both give null, and so
        // the message.
        auto *const competitions = FindFeature<Norvex::IPVPController>();
        return competitions && !competitions->Events().empty() ? competitions : nullptr;
    };
    return page.Of<Norvex::IPVPController>(find, "No PVP events are running.");
}

CANVAS_TOOL(PVPTestOffersDebugWidget) {
    page.Title("Offers");
    const auto competitions = RunningCompetitions(page);
    const auto turn = [] {
        bool &isOn = BasicPVPModel::Testing().DebugTestOffers;
        isOn = !isOn;
    };
    // The caption is a function of the flag, and the page is refreshed after a press, so that the
    // button shows the new state.
    competitions.Button("Test Offers", turn, {.then = AfterEdit::Refresh, .caption = [] {
                                                  return BasicPVPModel::Testing().DebugTestOffers ? "Test Offers ON"
                                                                                                  : "Test Offers OFF";
                                              }});
    competitions.Slider(
        "Offer", [] { return BasicPVPModel::Testing().DebugTestOfferIndex; },
        [](int32_t index) { BasicPVPModel::Testing().DebugTestOfferIndex = index; }, {.from = 0, .to = 9});
}

// Sets the player's scores so that the screens show how he has come from one to the other.
static void ShowRankUp(int32_t previous, int32_t current) {
    const auto *const models = FindFeature<Norvex::IPVPModelManager>();
    // A fall is refused, but equal scores are let through.
    if (current < previous || !models)
        return;
    for (BasePVPModel *model : models->GetByType<BasePVPModel>()) {
        const Norvex::IPVPGroup *const group = model->PvpGroup();
        auto *const player = group ? dynamic_cast<Norvex::IFromObject *>(group->User()) : nullptr;
        if (!player)
            continue;
        // The order matters. With 100 and 250, the score is first set to 100, and the refresh
        // makes that the player's former progress; only then does it become 250. Without the
        // refresh in between, the comparison would start from an older score, and a refresh at the
        // end would wipe out the difference.
        player->FromObject(Dictionary{{"initialVal", 0}});
        player->FromObject(Dictionary{{"currentVal", previous}});
        model->RefreshLastProgress();
        player->FromObject(Dictionary{{"currentVal", current}});
    }
}

CANVAS_TOOL(PVPTestRankUpDebugWidget) {
    page.Title("Rising Rank");
    const auto competitions = RunningCompetitions(page);
    // The sliders below are added to the page itself and not to the form for competitions, so they
    // wouldn't give way to its message. Hence the early return.
    if (!competitions.Get())
        return;
    const auto previous = AddChosenNumber(page, "Previous score", 0, 1000);
    const auto current = AddChosenNumber(page, "Current score", 0, 1000);
    // The capture copies the shared pointers, not the numbers, which are read only at the press.
    competitions.Button("Show the change", [=] { ShowRankUp(*previous, *current); });
}

CANVAS_TOOL(PVPTestRewardsDebugWidget) {
    page.Title("Final Rewards");
    const auto competitions = RunningCompetitions(page);
    if (!competitions.Get())
        return;
    const auto rank = AddChosenNumber(page, "Rank", 1, 100);
    // Testers choose a rank from 1, but the call gets it counted from 0: rank 1 is passed as 0,
    // rank 100 as 99.
    competitions.Button("Claim the rewards", [rank](Norvex::IPVPController &all) { all.TestRewardFlow(*rank - 1); });
}

}
