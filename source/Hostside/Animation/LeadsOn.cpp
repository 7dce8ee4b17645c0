/*
 * Predicts what a trigger would do by reading the animator's current states and parameters,
 * without setting anything. Only layers with a transition that waits for the trigger are looked
 * at. An open transition of this kind settles the answer at once, while mere possibilities are
 * gathered in isPassing until all layers are done.
 */
#include "Hostside/Animation/LeadsOn.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/AnimatorConditions.h"

#include <algorithm>

namespace Hostside {

// Triggers have no case of their own here, so callers must sort them out first.
static double ValueOf(const Animator &animator, const AnimatorParameter &parameter) {
    return parameter.type == AnimatorParameterType::Bool    ? animator.GetBool(parameter.hash)
           : parameter.type == AnimatorParameterType::Float ? animator.GetFloat(parameter.hash)
                                                            : animator.GetInteger(parameter.hash);
}

std::optional<bool> LeadsOn(const Animator &animator, NameHash trigger) {
    const auto graph = animator.Controller() ? animator.Controller()->Graph() : nullptr;
    const std::optional<size_t> parameter = graph ? graph->FindParameter(trigger) : std::nullopt;
    if (!parameter)
        return false;
    const auto isTrigger = [&](const AnimatorGraph::Condition &condition) {
        return graph->parameters[condition.parameter].type == AnimatorParameterType::Trigger;
    };
    const auto isFor = [&](const AnimatorGraph::Transition &way) {
        return std::ranges::any_of(way.conditions, [&](const AnimatorGraph::Condition &condition) {
            return condition.parameter == *parameter &&
                   condition.comparison == AnimatorTransitions::Condition::Comparison::IsSet;
        });
    };
    bool isPassing = false;
    for (int layer = 0; layer < animator.LayerCount(); ++layer) {
        const auto knowsIt = [&](const AnimatorGraph::State &state) {
            return state.layer == size_t(layer) && std::ranges::any_of(state.transitions, isFor);
        };
        // Such a layer can't react to the trigger in any state, so it must not make the answer
        // uncertain either.
        if (std::ranges::none_of(graph->states, knowsIt))
            continue;
        const auto present = std::ranges::find(graph->states, animator.CurrentState(layer).pathHash,
                                               [](const AnimatorGraph::State &state) { return state.pathHash.value; });
        if (present == graph->states.end()) {
            isPassing = true;
            continue;
        }
        for (const AnimatorGraph::Transition &way : present->transitions) {
            // Conditions on other triggers count as met, since these may still be set.
            const bool isOpen = std::ranges::all_of(way.conditions, [&](const AnimatorGraph::Condition &condition) {
                // The order matters: a trigger never gets as far as ValueOf().
                return isTrigger(condition) ||
                       IsMet(condition, ValueOf(animator, graph->parameters[condition.parameter]));
            });
            if (isOpen && isFor(way))
                return true;
            // This transition happens by itself once its time has come. The loop goes on, since a
            // later transition or layer may still give a definite yes.
            isPassing |= isOpen && way.exitTime && std::ranges::none_of(way.conditions, isTrigger);
        }
    }
    return isPassing ? std::nullopt : std::optional(false);
}

}
