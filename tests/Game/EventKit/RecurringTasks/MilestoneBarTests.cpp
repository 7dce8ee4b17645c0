/*
 * Tests where a shared milestone bar places its reward icons and how far it is filled for a number
 * of tickets. NewBar loads the page, adds a MilestoneRewardControl and fills in the fields that
 * the control needs, after which Setup connects it to an event. The tests then write the "Ticket"
 * count into the event's state and tell the control, either by UpdateUI, which moves the bar at
 * once, or by OnTicketsEarned, which moves it over time.
 */
#include "Game/EventKit/Quests/QuestFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/EventKit/Milestones/MilestoneRewardControl.h"
#include "Game/EventKit/RecurringTasks/AnsweringQuestModels.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"

#include "Foundation/Describe.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

using testing::FloatNear;

// The first name given to the base is the state key under which the tests set the number of
// tickets.
struct TicketEvent : AnsweringEventQuestModel {
    TicketEvent() : AnsweringEventQuestModel("Ticket", "Bonus") {}
    static void Describe(TypeDescription<TicketEvent> type) { type.Base<RecurringTaskEventQuestModel>(); }
};
DESCRIBED_TYPE(TicketEvent, "Tests.TicketEvent")

// Tests the milestone bar that several events share, without their popups.
struct MilestoneBarTest : QuestsTest {
    MilestoneBarTest() {
        Norvex::Services::Container().BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
    }

    // The fields are set by name, so the strings must match the control's members in spelling and
    // type. Setup must wait until this is done.
    MilestoneRewardControl &NewBar() {
        SceneObject &page = *Instantiate(ContentLoader::Current().Load<SceneObject>("events/shared/shows/Milestones"));
        auto &control = *page.AddComponent<MilestoneRewardControl>();
        const auto part = [&](const char *path) { return page.GetTransform()->Find(path); };
        bar = part("Way/Bar/Fill")->GetComponent<Norvex::SlicedFilledImage>();
        FieldOf<Ref<RectTransform>>(&control, "progressBarTransform") = part("Way/Bar")->GetComponent<RectTransform>();
        FieldOf<Ref<Norvex::SlicedFilledImage>>(&control, "progressBar") = bar;
        FieldOf<Ref<SceneObject>>(&control, "ticketProgressIcon") = part("Way/Bar/Mark")->Host();
        SetField(&control, "minimumBufferPercent", 5);
        // Four texts share one label, as these tests look at the bar and not at the words.
        for (const char *name :
             {"finalTicketCountGoal", "ticketProgressText", "ticketInventoryText", "ticketAnimationText"})
            FieldOf<Ref<Label>>(&control, name) = part("Sum/Count")->GetComponent<Label>();
        using Icons = std::vector<Ref<MilestoneRewardIconComponentDriver>>;
        for (auto *driver : page.GetComponentsInChildren<MilestoneRewardIconComponentDriver>())
            FieldOf<Icons>(&control, "progressComponentDrivers").push_back(driver);
        return control;
    }

    // Set by NewBar; before that there is no fill to read.
    Ref<Norvex::SlicedFilledImage> bar;
};

TEST_F(MilestoneBarTest, MilestonesStandEverFurtherApartAndTheBarMovesToTheTickets) {
    Add<TicketEvent>();
    Add<RecurringTaskRewardQuestModel>();
    StartQuests(R"({show: {className: "TicketEvent", unlock: {eval: "1 == 1"}, subquests: ["a", "b", "c"]},
        a: {className: "RecurringTaskRewardQuestModel", unlock: {eval: "1 == 1"}, vars: {ticketsNeeded: {value: "10"}}},
        b: {className: "RecurringTaskRewardQuestModel", unlock: {eval: "1 == 1"}, vars: {ticketsNeeded: {value: "30"}}},
        c: {className: "RecurringTaskRewardQuestModel", unlock: {eval: "1 == 1"}, vars: {ticketsNeeded: {value: "45"}}}})");
    auto &event = Quest<TicketEvent>("show");
    MilestoneRewardControl &control = NewBar();
    control.Setup(&event);

    std::vector<float> places;
    for (auto *driver : control.GetComponentsInChildren<MilestoneRewardIconComponentDriver>())
        places.push_back(driver->GetTransform()->LocalPosition().x / 6);
    // The bar is 600 wide, so x / 6 is a percentage. Each gap has a buffer of 5, and the other 85
    // percent are shared out as 1 + 2 + 3 parts of 14.17. The gaps are thus 19.17, 33.33 and 47.5.
    EXPECT_THAT(places, testing::ElementsAre(FloatNear(19.17f, 0.01f), FloatNear(52.5f, 0.01f), FloatNear(100, 0.01f)));

    struct Case {
        int32_t tickets;
        float filled;
    };
    // Between two milestones the fill is linear. For 16 tickets it is 19.17 + 6 / 20 * 33.33 =
    // 29.17, and for 34 it is 52.5 + 4 / 15 * 47.5 = 65.17. Beyond the last milestone it stays at
    // 100.
    for (const auto &[tickets, filled] :
         {Case{0, 0}, {5, 9.583f}, {10, 19.17f}, {16, 29.17f}, {34, 65.17f}, {99, 100}}) {
        event.SetStateData("Ticket", tickets);
        control.UpdateUI();
        EXPECT_NEAR(bar->FillAmount() * 100, filled, 0.01f) << tickets;
    }

    event.SetStateData("Ticket", 10);
    control.UpdateUI();
    // No UpdateUI follows, so the bar still stands at 10 tickets when the movement begins. It ends
    // at 19.17 + 15 / 20 * 33.33 = 44.17 percent.
    event.SetStateData("Ticket", 25);
    control.OnTicketsEarned();
    Step(20);
    EXPECT_NEAR(bar->FillAmount(), 0.1917f, 0.001f) << "it waits for half a second";
    Step(90);
    EXPECT_NEAR(bar->FillAmount(), 0.4417f, 0.001f);
}

}
}
