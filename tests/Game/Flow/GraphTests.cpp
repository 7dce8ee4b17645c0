/*
 * Checks the flow's animator graph as data, without running the flow. The fixture loads the graph
 * and answers two questions about it: which states can be reached from a given one, and where a
 * trigger leads. The tests go over the states and hold the answers against names in the code, the
 * source text of a header, the types of the behaviours and the paths of the states.
 */
#include "Game/Flow/DisplayPopup.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"

#include "Engine/Utilities/StateActions.h"
#include "Foundation/Files.h"
#include "Hostside/Animation/AnimatorController.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

#include <regex>
#include <set>

namespace Tarrowby {
namespace {

struct FlowGraphTest : StageTest {
    size_t StateNamed(std::string_view name) const { return graph->FindState(name, 0).value(); }

    // Follows the transitions without regard to their conditions, so this is the most that can be
    // reached. The start counts as reached, even if nothing leads back to it.
    std::set<size_t> ReachedFrom(size_t start) const {
        std::set<size_t> reached{start};
        for (std::vector<size_t> open{start}; !open.empty();) {
            const size_t state = open.back();
            open.pop_back();
            for (const AnimatorGraph::Transition &way : graph->states[state].transitions) {
                // Only a state that is new to the set is queued, which ends the search in a graph
                // with loops.
                if (reached.insert(way.target).second)
                    open.push_back(way.target);
            }
        }
        return reached;
    }
    bool IsLeftBy(const AnimatorGraph::State &state, std::string_view trigger) const {
        return TargetOf(state, trigger) != nullptr;
    }

    // Gives the target of the first transition that has the trigger among its conditions; its
    // further conditions are not looked at. The result points into the graph, so two results can
    // be compared by address.
    const AnimatorGraph::State *TargetOf(const AnimatorGraph::State &state, std::string_view trigger) const {
        for (const AnimatorGraph::Transition &way : state.transitions) {
            if (std::ranges::count(way.conditions, graph->FindParameter(trigger).value(),
                                   &AnimatorGraph::Condition::parameter))
                return &graph->states[way.target];
        }
        return nullptr;
    }

    const std::shared_ptr<const AnimatorGraph> graph =
        ContentLoader::Current().Load<AnimatorController>("flow/Game")->Graph();
};

TEST_F(FlowGraphTest, EveryStateIsReachedAnnouncesItselfAndLeadsBackToTheMap) {
    const std::set<size_t> reached = ReachedFrom(graph->layers[0].firstState);
    for (size_t index = 0; index < graph->states.size(); ++index) {
        const AnimatorGraph::State &state = graph->states[index];
        SCOPED_TRACE(state.name);
        EXPECT_TRUE(reached.contains(index));
        // Wait for Input passes too, since a search counts its own start.
        EXPECT_TRUE(ReachedFrom(index).contains(StateNamed("Wait for Input")));
        // front() needs at least one behaviour, so an empty list has to end the test here.
        ASSERT_FALSE(state.behaviours.empty());
        EXPECT_EQ(Type::OfObject(*state.behaviours.front()).Name(), "CurrentStateBehaviour");
    }
}

// Fails if the flow's graph lacks a name that the code uses, since an animator ignores unknown names silently.
TEST_F(FlowGraphTest, ItDeclaresEveryNameThatTheCodeHasForIt) {
    std::string header = ReadFile("source/Game/Flow/IGameController.h");
    const size_t ofDesigners = header.find("// For the designers' own use");
    const size_t ofStates = header.find("// States.");
    // The two markers split the header: parameters come before the first, states after the second,
    // and what lies between is not checked. A missing first marker gives npos, which fails here.
    ASSERT_LT(ofDesigners, ofStates);
    const std::regex constant(R"re(string_view \w+ = "([^"]+)")re");
    int found = 0;
    for (std::sregex_iterator match(header.begin(), header.end(), constant), end; match != end; ++match, ++found) {
        const std::string name = (*match)[1];
        const auto place = size_t(match->position());
        if (place < ofDesigners) {
            EXPECT_TRUE(graph->FindParameter(name)) << name;
        } else if (place > ofStates) {
            EXPECT_TRUE(graph->FindState(name, 0)) << name;
        }
    }
    // If the pattern no longer fits the header, the loop finds nothing and checks nothing. The
    // count reveals that.
    EXPECT_GT(found, 50);
    EXPECT_TRUE(graph->FindParameter(Norvex::GameControllerTriggers::CRM_POPUP_CLOSED));
}

// Fails if a state with an open popup has no way to the store: the request would open the store later, over something
// else.
TEST_F(FlowGraphTest, WhereAPopupIsOpenTheStoreOpensAtOnceAndLeadsBack) {
    // These behaviours are known by the names of their types; the casts below also catch classes
    // derived from the two bases.
    static const std::set<std::string_view> eventPopups{"EventProgressBehaviour", "MapEventProgressBehaviour",
                                                        "PVPEventEndBehaviour", "TryPlayStampCardRewardFlow",
                                                        "CRMPopupBehavior"};
    // These popups sell nothing, so they need no way to the store.
    static const std::set<std::string_view> free{"Exit Game",        "Rainbow Run Result", "Good Luck",
                                                 "Quit Level Popup", "Ad Reward",          "Win Level Popup",
                                                 "Lose Level Popup"};
    int found = 0;
    for (const AnimatorGraph::State &state : graph->states) {
        const bool opensPopups = std::ranges::any_of(state.behaviours, [&](const auto &behaviour) {
            return dynamic_cast<const BasePopupSequenceBehaviour *>(behaviour.get()) ||
                   dynamic_cast<const DisplayPopup *>(behaviour.get()) ||
                   eventPopups.contains(Type::OfObject(*behaviour).Name());
        });
        if (!opensPopups || free.contains(state.name) || state.path.find(".The store, and back.") != std::string::npos)
            continue;
        SCOPED_TRACE(state.name);
        ++found;
        const AnimatorGraph::State *store = TargetOf(state, "Store");
        ASSERT_TRUE(store);
        // The one store state named here is left by a different trigger than the others.
        const AnimatorGraph::State *back = TargetOf(
            *store, store->name == "Store (Out of Moves)" ? "DesperateBuyStoreComplete" : "PopupSequenceComplete");
        ASSERT_TRUE(back);
        // The popup is still open when the store closes. So the flow must return to a state from which the store can
        // open again, not go on to the next popup.
        EXPECT_TRUE(TargetOf(*back, "Store") == store);
    }
    EXPECT_GT(found, 15);
}

TEST_F(FlowGraphTest, TheShortWayToTheMapLeadsFromAllOfItAndFromNoLevel) {
    // The groups are parts of a state's path. The dots around a name make it match as a whole,
    // while "(Post-" fits whatever begins that way.
    const auto isIn = [](const AnimatorGraph::State &state, std::initializer_list<std::string_view> groups) {
        return std::ranges::any_of(groups, [&](auto group) { return state.path.find(group) != std::string::npos; });
    };
    for (const AnimatorGraph::State &state : graph->states) {
        const bool leads = IsLeftBy(state, GameControllerUtils::WAIT_FOR_INPUT_STATE);
        // The first fitting list decides. A state in neither may go either way.
        if (isIn(state, {".Arriving.", ".On the map.", ".No hearts.", ".From the map."})) {
            EXPECT_TRUE(leads) << state.name;
        } else if (isIn(state, {".Playing.", ".Winning.", ".Losing.", "(Level)", "(Post-"})) {
            EXPECT_FALSE(leads) << state.name;
        }
    }
}

}
}
