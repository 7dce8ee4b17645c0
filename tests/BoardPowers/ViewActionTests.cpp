/*
 * Runs view actions in a real power on a board that knows nothing but positions. Each test writes
 * its steps as JSON, and Run puts them into one sequence inside a complete manager definition,
 * loads it and activates the power. Steps that need not wait are done when Run returns, so a test
 * looks at the views at once and then sends events or lets time pass. The views can only be
 * reached while the power is active, which is why most step lists end with one that waits.
 */
#include "BoardPowers/Actions/TweenViewActions.h"
#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/Modules/EventsModule.h"
#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/Modules/ViewsModule.h"
#include "BoardPowers/PowerManager.h"

#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Hostside/ContentFixture.h"

namespace BoardPowers {
namespace {

using Norvex::Services;
using Norvex::View;

// A board that only has positions. Its cells are 2 units wide.
class BareBoard final : public IPowersBoardCommunicator {
public:
    BoardPowers::PowerCommunicationMode PowerCommunicationMode() const override { return PowerCommunicationMode::LIVE; }
    int32_t ResolveCount() const override { return 0; }
    bool OnlyWhenInputIsValid() const override { return true; }
    void ResolveMechanic(const ResolveCallback &, const MatchGame::MechanicDefinition *, bool) override {}
    void Resolve(const ResolveCallback &, bool) override {}
    void AddOnResolve(const ResolveCallback &) override {}
    void RemoveOnResolve(const ResolveCallback &) override {}
    // The view becomes a child of the board, so its local position is in board units and the tests
    // can count the board's children.
    void PlaceView(View &view, const Vector3Int &, const Vector2 &, int32_t, bool) override {
        view.GetTransform()->SetParent(GetBoardViewTransform(), false);
    }
    bool OwnsTileView(const MatchGame::TileView &) const override { return false; }
    Transform *GetBoardViewTransform() const override { return place.GetTransform(); }
    Vector3 GetWorldPositionFromBoardView(const Vector3Int &) const override { return {}; }
    // Cell (-2, 1) lies at (-4, 2, 0). The movement test below relies on this scale.
    Vector3 GetLocalPositionFromBoardView(const Vector2Int &gridKey, int32_t) const override {
        return {gridKey.x * 2.f, gridKey.y * 2.f, 0};
    }

protected:
    MatchGame::Executor *Commands(std::string_view, const Type &) override { return nullptr; }

private:
    SceneObject &place = *SceneObject::New("Board");
};

struct ViewActionTest : ContentTest {
    // The logging service is bound before a test loads or runs anything, so that code which logs
    // finds it.
    ViewActionTest() { Services::Container().BindInstance(std::make_shared<Norvex::LoggingService>()); }

    // Runs the steps, written as JSON, one after another in a power.
    void Run(const std::vector<std::string> &steps) {
        std::string names, actions;
        for (size_t i = 0; i < steps.size(); ++i) {
            // A step is the value of "type" followed by its other fields. The first step with the
            // text of CREATE becomes , "#step0": {"type": "CreateViewActionDefinition", "viewId":
            // "#pet"}, and the sequence refers to it as "#step0".
            const std::string name = "\"#step" + std::to_string(i) + "\"";
            names += (i ? ", " : "") + name;
            // Every definition begins with a comma because it follows the "#steps" entry, while
            // the names stand alone in a list and need commas only between them.
            actions += ", " + name + ": {\"type\": " + steps[i] + "}";
        }
        // The id "#nobody" has no prototype, so steps that use it show what happens when there is
        // no view. The supply is infinite, so it cannot keep the power from being activated.
        manager = Load<PowerManagerDefinition>("Manager", R"({
            "type": "PowerManagerDefinition", "supplyDefinitions": ["#supply"], "modules": ["#frames"],
            "#frames": {"type": "UpdateModuleDefinition"},
            "#supply": {"type": "InfiniteSupplyDefinition", "key": "#power", "powerDefinition": "#power"},
            "#power": {"type": "PowerDefinition", "action": "#steps", "modules": ["#events", "#cells", "#views"]},
            "#events": {"type": "EventsModuleDefinition"},
            "#cells": {"type": "GridKeysModuleDefinition"},
            "#views": {"type": "ViewsModuleDefinition", "viewPrototypes": [
                {"id": "#pet", "view": "#Pet"}, {"id": "#spark", "view": "#Spark"}]},
            "#pet": {"type": "PowerViewId"}, "#spark": {"type": "PowerViewId"}, "#nobody": {"type": "PowerViewId"},
            "#left": {"type": "EventDefinition"}, "#right": {"type": "EventDefinition"},
            "#Pet": {"type": "Template", "object": {"components": {"Norvex.View": {}, "EventBroker": {}}}},
            "#Spark": {"type": "Template", "object": {"components": {"FireworkView": {}}}},
            "#steps": {"type": "PowerActionSequenceDefinition", "actions": [)" +
                                                              names + "]}" + actions + "}")
                      ->Create();
        manager->ActivateUsablePowers(std::make_shared<BareBoard>());
    }
    bool IsOver() const { return manager->ActivePowers().empty(); }
    // This throws once the power is over, because at(0) then finds no active power. Ask for views
    // before the last step ends.
    ViewsModule &Views() const { return *manager->ActivePowers().at(0)->Modules().GetModule<ViewsModule>(); }
    // The pet is the first active view, which holds as long as a test creates it before any
    // sparks.
    View *Pet() const { return Views().ActiveViews().empty() ? nullptr : Views().ActiveViews()[0].view.Get(); }
    static Norvex::EventDefinition *Event(std::string_view name) {
        // The events are defined inside the manager's JSON and are addressed through its name, so
        // this works only after Run has loaded it.
        return ContentLoader::Current().Load<Norvex::EventDefinition>("Manager#" + std::string(name)).Get();
    }
    static constexpr const char *CREATE = R"("CreateViewActionDefinition", "viewId": "#pet")";
    // This step holds the power until the pet is hidden. Without it the sequence would end and the
    // views could no longer be looked up.
    static constexpr const char *WAIT_FOR_GOOD = R"("WaitViewHideActionDefinition", "viewId": "#pet")";

    std::shared_ptr<IPowerManager> manager;
};

TEST_F(ViewActionTest, AViewIsMadeOnceAndShownWhenAsked) {
    Run({R"("CreateViewActionDefinition", "viewId": "#pet", "show": false)", CREATE,
         R"("ShowViewActionDefinition", "viewId": "#pet", "waitForComplete": true)",
         R"("HideViewActionDefinition", "viewId": "#nobody", "waitForComplete": true)"});
    // Two steps create the pet, but the second finds the hidden one and shows it instead of making
    // another.
    ASSERT_EQ(Views().ActiveViews().size(), 1u);
    EXPECT_EQ(Pet()->GetTransform()->Parent()->Host()->Name(), "Board");
    EXPECT_TRUE(Pet()->Host()->IsActiveInHierarchy());
    // The sequence is still waiting at the third step, and hiding the pet releases it. The last
    // step asks for a view that is not there and must finish at once despite waitForComplete, or
    // the power would hang.
    Pet()->Hide();
    EXPECT_TRUE(IsOver());
}

TEST_F(ViewActionTest, EventsOfAViewAreHeardOnceItIsThere) {
    // The wait on "#nobody" has to pass at once, since no view could ever send that event. The
    // sequence then stands at the wait for "left" on the pet.
    Run({CREATE, R"("WaitViewEventActionDefinition", "viewId": "#nobody", "eventName": "#left")",
         R"("WaitViewEventActionDefinition", "viewId": "#pet", "eventName": "#left")",
         R"("SendViewEventActionDefinition", "viewId": "#pet", "eventName": "#right")", WAIT_FOR_GOOD});
    std::string heard;
    auto *broker = Pet()->GetComponent<Norvex::EventBroker>();
    broker->OnAnyEvent.Add([&](const Norvex::EventDefinition &event, const Value &) { heard += event.Name() + " "; });
    broker->HandleEvent(*Event("right"));
    EXPECT_EQ(heard, "right ") << "It waits for another one";
    broker->HandleEvent(*Event("left"));
    // The waiting step hears "left" before the general listener does. It finishes, and the next
    // step sends "right" while "left" is still being handled, so the second "right" is heard
    // first.
    EXPECT_EQ(heard, "right right left ");
}

TEST_F(ViewActionTest, ViewsTurnAndMoveToTheirTarget) {
    Run({CREATE, R"("DefinedLocationActionDefinition", "gridKey": [-2, 1])",
         R"("TweenToGridKeyActionDefinition", "viewId": "#pet", "tween": {"duration": 1}, "offset": [0, 1, 0],
            "orientation": {"orientToMoveDirection": true, "orientLeftEvent": "#left", "orientRightEvent": "#right"})",
         R"("TweenToViewActionDefinition", "viewId": "#pet", "destinationViewId": "#nobody", "offset": [1, 0, 0])",
         WAIT_FOR_GOOD});
    // The target is cell (-2, 1) at (-4, 2), plus the offset, so (-4, 3). Half of the one second
    // brings the pet from the origin to (-2, 1.5).
    Step(1, TimeSpan::FromSeconds(0.5));
    EXPECT_EQ(Pet()->GetTransform()->LocalPosition(), Vector3(-2, 1.5f, 0));
    // The first tween ends at (-4, 3). The next has neither a destination view nor a duration, so
    // the offset of 1 is added to where the pet stands, which gives (-3, 3).
    Step(2, TimeSpan::FromSeconds(0.5));
    EXPECT_EQ(Pet()->GetTransform()->LocalPosition(), Vector3(-3, 3, 0)) << "Without a duration it is there at once";
}

TEST_F(ViewActionTest, FireworksLandAndAreGone) {
    const std::string fire = R"("FireworkToGridKeyActionDefinition", "viewId": "#spark", "originViewId": "#pet",
        "fireworkDuration": 0.5)";
    Run({CREATE, fire + R"(, "wait": false)", fire});
    // The children are the pet and two sparks. The first firework doesn't hold up the sequence, so
    // the second starts in the same moment.
    EXPECT_EQ(Pet()->GetTransform()->Parent()->ChildCount(), 3);
    Step(1, TimeSpan::FromSeconds(0.3));
    EXPECT_FALSE(IsOver());
    // The board is fetched while the power is still active, because Pet() can't be called after
    // its end.
    const Ref<SceneObject> board = Pet()->GetTransform()->Parent()->Host();
    // With 0.9 s in all both flights of 0.5 s are over. The power ends, and the pet is removed
    // from the board together with the sparks.
    Step(2, TimeSpan::FromSeconds(0.3));
    EXPECT_TRUE(IsOver());
    EXPECT_EQ(board->GetTransform()->ChildCount(), 0);
}

}
}
