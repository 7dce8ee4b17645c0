/*
 * Opens a collection popup three times over the same running quests and checks the number at its
 * pointer, which starts from what the player last saw and runs up to what he has now. PiecesPopup
 * finds its quests through the quest fixture and places milestones by amount. The popup is built
 * by hand from the shared meter and shown through Open, while the bound popup service does
 * nothing.
 */
#include "Game/EventKit/Quests/QuestFixture.h"
#include "Game/ShownParts.h"

#include "Game/EventKit/Popups/CollectionProgressPopup.h"
#include "Game/EventKit/Popups/SharedEventPopup.h"
#include "Game/EventKit/Quests/BaseQuestModel.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct PiecesQuest : BaseQuestModel, IQuestForPieces {
    std::string ObjectType() const override { return "Piece"; }
    std::string Variant() const override { return "Plum"; }
    int32_t Amount() const override { return ConfigData<int32_t>("amount", 0); }
    static void Describe(TypeDescription<PiecesQuest> type) { type.Base<BaseQuestModel>(); }
};
DESCRIBED_TYPE(PiecesQuest, "Tarrowby.PiecesQuest")

// A popup that places each milestone on the meter by the number of its pieces.
struct PiecesPopup : CollectionProgressPopup<SharedEventPopupConfig> {
    IEventModel *GetEventById(const std::string &id) const override { return &QuestsTest::Quest<PiecesQuest>(id); }
    float GetSubQuestMeterOffset(const IQuestForPieces &, int32_t, int32_t soFar, int32_t total) const override {
        return OffsetByAmount(soFar, total);
    }
    static void Describe(TypeDescription<PiecesPopup> type) { type.Base<BasePopup>(); }
};
DESCRIBED_TYPE(PiecesPopup, "Tests.PiecesPopup")

struct NoPopups final : IPopupService {
    bool Showing() const override { return false; }
    AbstractPopup *CurrentPopup() const override { return nullptr; }
    std::shared_ptr<PopupConfig> CurrentPopupConfig() const override { return nullptr; }
    bool DisplayImmediate(const std::shared_ptr<PopupConfig> &) override { return false; }
    void SetNextPopup(const std::shared_ptr<PopupConfig> &) override {}
    std::shared_ptr<PopupConfig> NextPopup() const override { return nullptr; }
    void ClearNextPopup() override {}
    bool HasPopupConfigTypeOnStack(int32_t) const override { return false; }
    AbstractPopup *GetPopupOfType(int32_t) const override { return nullptr; }
    // The callback is dropped, so code that waits for it would never go on.
    void ClearPopups(Action) override {}
    void SetPopupOverrideGroupAndPreWarm(PopupOverrideGroup *) override {}
};

struct CollectionPopupTest : QuestsTest {
    CollectionPopupTest() { Services::Container().BindInstance<IPopupService>(std::make_shared<NoPopups>()); }

    // Creates a popup with the meter that events share.
    static PiecesPopup &NewPopup() {
        SceneObject &meter =
            *Instantiate(ContentLoader::Current().Load<SceneObject>("events/shared/parts/MilestoneMeter"));
        // The object is inactive while the component is added and its two fields are set, so the
        // popup becomes active with both in place. That is also why the searches below pass true,
        // to include inactive children.
        meter.SetActive(false);
        PiecesPopup &popup = *meter.AddComponent<PiecesPopup>();
        Instance::Of(popup).Set("meterItem", ToValue(popup.GetComponentInChildren<CollectionProgressMeterItem>(true)));
        Instance::Of(popup).Set("pointer", ToValue(popup.GetComponentInChildren<PopupQuestPointer>(true)));
        meter.SetActive(true);
        return popup;
    }
    static void Open(PiecesPopup &popup) {
        const auto config = std::make_shared<SharedEventPopupConfig>();
        config->ID = "main";
        // A failed ASSERT leaves this function alone, not the test that called it.
        ASSERT_TRUE(static_cast<AbstractPopup &>(popup).Setup(config));
        popup.OnShowComplete();
    }
};

TEST_F(CollectionPopupTest, TheBarFillsFromWhereItWasSeenLast) {
    Add<PiecesQuest>();
    State().Set("pies", 15);
    // Both steps read the same stat. With 15 pies, a has its 10 and is full, while b subtracts
    // those ten and has 5 of 30.
    StartQuests(R"({main: {className: "PiecesQuest", subquests: ["a", "b"], unlock: {eval: "1 == 1"},
            data: {amount: 40}, completion: {all: {eval: "pies", target: 40}}},
        a: {className: "PiecesQuest", unlock: {eval: "1 == 1"},
            data: {amount: 10}, completion: {all: {eval: "pies", target: 10}}},
        b: {className: "PiecesQuest", unlock: {eval: "1 == 1"},
            data: {amount: 30}, completion: {all: {eval: "pies - 10", target: 30}}}})");
    Check();
    PiecesPopup &popup = NewPopup();
    const auto amount = [&] { return TextAt(popup, "Pointer/Amount"); };

    Open(popup);
    EXPECT_EQ(amount(), "0");
    std::vector<float> places;
    for (const CollectionProgressMeterItem *item : popup.GetComponentsInChildren<CollectionProgressMeterItem>()) {
        places.push_back(item->segmentPercent);
        EXPECT_FALSE(IsShown(*item, "Icon/Reward")) << "it brings nothing";
    }
    // The places are running sums over the main amount: 10 / 40 for a, and (10 + 30) / 40 for b.
    EXPECT_THAT(places, testing::ElementsAre(0.25f, 1.f));
    Step(120);
    EXPECT_EQ(amount(), "15");

    Open(popup);
    EXPECT_EQ(amount(), "15") << "the player has seen them";
    State().Set("pies", 25);
    Check();
    // The stat is 25 already, but the pointer has to begin at the 15 shown last and reach 25 over
    // the next steps.
    Open(popup);
    EXPECT_EQ(amount(), "15");
    Step(120);
    EXPECT_EQ(amount(), "25");
}

}
}
