#pragma once

#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/AnimatorBehaviour.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Hostside {

// The numbers must not change, since they are stored in files.
enum class AnimatorParameterType { Float = 1, Int = 3, Bool = 4, Trigger = 9 };

struct AnimatorParameter {
    std::string name;
    NameHash hash;
    AnimatorParameterType type;
    // For a bool it is 0 or 1.
    double initial = 0;
};

// The transitions out of a state: the name of each next state, with its conditions as text, separated by commas.
// Several such texts in a list are alternatives.
//
//     { "Hidden": "Hide", "Idle": "end, fade 0.2", "Low": "Moves < 5, !Paused", "Loop": "at 0.5, Skip" }
//
// A name alone is a bool or trigger that is set; "!" means one that is not. Numbers compare with < <= > >= = !=. "end"
// is the end of the clip, "at 0.5" its middle; in a loop, that of each round. "fade" gives seconds.
struct AnimatorTransitions {
    struct Condition {
        enum class Comparison { IsSet, IsNotSet, Less, AtMost, Greater, AtLeast, Equal, NotEqual };

        std::string parameter;
        Comparison comparison;
        double number = 0;
    };
    struct Way {
        std::string target;
        std::vector<Condition> conditions;
        // The point that the clip must have reached, as a fraction of its length; nullopt for any point.
        std::optional<float> exitTime;
        float fade = 0;
    };

    static AnimatorTransitions FromValue(const Value &value);
    Value ToValue() const { return source; }

    std::vector<Way> ways;
    Value source;
};

// A state as designers write it, or a sub-machine: a state that has states of its own. A sub-machine is entered at its
// first state. Its transitions and behaviours apply to all of its states: the transitions after the state's own, the
// behaviours before them.
struct AnimatorStateDefinition {
    std::string name;
    Ref<AnimationClip> clip;
    float speed = 1;
    std::vector<std::shared_ptr<const AnimatorBehaviour>> behaviours;
    AnimatorTransitions transitions;
    std::vector<AnimatorStateDefinition> states;

    static void Describe(TypeDescription<AnimatorStateDefinition> type);
};

struct AnimatorLayerDefinition {
    std::string name;
    std::vector<AnimatorStateDefinition> states;
    AnimatorTransitions any;

    static void Describe(TypeDescription<AnimatorLayerDefinition> type);
};

// A controller's parameters, layers and states as flat arrays, which all its animators share.
struct AnimatorGraph {
    struct Condition {
        AnimatorTransitions::Condition::Comparison comparison;
        size_t parameter;
        double number;
    };
    struct Transition {
        size_t target;
        std::vector<Condition> conditions;
        std::optional<float> exitTime;
        float fade;
        // Whether the transition is one from "any" state. Such transitions lead back to the same state only if they use
        // a trigger.
        bool isFromAny;
        bool usesTrigger;
    };
    struct State {
        std::string name;
        NameHash hash;
        // The state's path, such as "Layer.Sub-machine.State".
        std::string path;
        NameHash pathHash;
        size_t layer;
        Ref<AnimationClip> clip;
        float speed;
        std::vector<std::shared_ptr<const AnimatorBehaviour>> behaviours;
        // In the order in which they are tried.
        std::vector<Transition> transitions;
    };
    struct Layer {
        std::string name;
        size_t firstState;
    };

    std::vector<AnimatorParameter> parameters;
    std::vector<Layer> layers;
    std::vector<State> states;

    std::optional<size_t> FindParameter(NameHash name) const;
    // Finds a state by its name or path.
    std::optional<size_t> FindState(NameHash state, size_t layer) const;
};

// A state machine that designers write, for an Animator to run:
//
//     {
//         "type": "AnimatorController",
//         "parameters": { "Show": "trigger", "Hide": "trigger", "Paused": false, "Moves": 20, "Offset": "float" },
//         "states": [
//             { "name": "Hidden", "to": { "Showing": "Show" } },
//             { "name": "Showing", "clip": "popups/Show", "to": { "Shown": "end" } },
//             { "name": "Shown", "to": { "Hiding": "Hide" } },
//             { "name": "Hiding", "clip": "popups/Hide", "to": { "Hidden": "end" },
//               "behaviours": [{ "type": "HideStateExitBehavior" }] }
//         ],
//         "any": { "Hidden": "Reset" }
//     }
//
// It begins in the first state. Transitions from "any" state are tried first, then the state's own in their order. A
// clip's last pose stays until another clip moves the same things.
//
// These states are the layer "Base". Further "layers", each with a name, states and "any", run at the same time. A
// later layer overrides the earlier ones where they move the same things.
//
// A controller can also be another one with other clips: { "base": "blocks/Block", "clips": { "Idle": "bees/Idle" } }.
class AnimatorController final : public DataAsset {
public:
    // Makes a controller with the same state machine, for clips of its own.
    static Owned<AnimatorController> Over(AnimatorController &base);

    // The clip that plays instead of the one with this name: the original itself, unless another clip was set.
    AnimationClip *Clip(std::string_view originalName) const;
    // Sets the clip that plays in place of the original. With null, neither plays.
    void SetClip(std::string_view originalName, AnimationClip *clip);
    AnimationClip *ClipInPlaceOf(const Ref<AnimationClip> &original) const;

    // The state machine; null if it belongs to a base controller that is missing.
    std::shared_ptr<const AnimatorGraph> Graph() const;

    static void Describe(TypeDescription<AnimatorController> type);

protected:
    void OnLoaded() override;

private:
    Dictionary parameters;
    std::vector<AnimatorStateDefinition> states;
    AnimatorTransitions any;
    std::vector<AnimatorLayerDefinition> layers;

    Ref<AnimatorController> base;
    std::map<std::string, Ref<AnimationClip>, std::less<>> clips;

    std::shared_ptr<const AnimatorGraph> graph;
};

}

using namespace Hostside;
