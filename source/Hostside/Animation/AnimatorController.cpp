/*
 * Turns the states and transitions that designers write into a flat AnimatorGraph, and looks up
 * which clip plays in place of another. FromValue parses the texts of transitions and throws on
 * bad syntax. OnLoaded hands the parameters and then the layers to a GraphBuilder, which resolves
 * names to indices and reports what it can't resolve. A controller with a base builds no graph:
 * Graph follows the bases to the one that has it, and ClipInPlaceOf follows the same chain for
 * replaced clips.
 */
#include "Hostside/Animation/AnimatorController.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>

namespace Hostside {

DESCRIBED_ENUM(AnimatorParameterType, "Hostside.AnimatorParameterType", {"Float", AnimatorParameterType::Float},
               {"Int", AnimatorParameterType::Int}, {"Bool", AnimatorParameterType::Bool},
               {"Trigger", AnimatorParameterType::Trigger})

void AnimatorBehaviour::Describe(TypeDescription<AnimatorBehaviour> type) { type.Abstract(); }
DESCRIBED_TYPE(AnimatorBehaviour, "Hostside.AnimatorBehaviour")

void AnimatorStateDefinition::Describe(TypeDescription<AnimatorStateDefinition> type) {
    type.Fields<&AnimatorStateDefinition::name, &AnimatorStateDefinition::clip, &AnimatorStateDefinition::speed,
                &AnimatorStateDefinition::behaviours>()
        .Field<&AnimatorStateDefinition::transitions>("to")
        .Fields<&AnimatorStateDefinition::states>();
}

void AnimatorLayerDefinition::Describe(TypeDescription<AnimatorLayerDefinition> type) {
    type.Fields<&AnimatorLayerDefinition::name, &AnimatorLayerDefinition::states, &AnimatorLayerDefinition::any>();
}

void AnimatorController::Describe(TypeDescription<AnimatorController> type) {
    // The graph is no field, since OnLoaded derives it from these.
    type.Base<DataAsset>()
        .Fields<&AnimatorController::parameters, &AnimatorController::states, &AnimatorController::any,
                &AnimatorController::layers, &AnimatorController::base, &AnimatorController::clips>();
}
DESCRIBED_TYPE(AnimatorController, "Hostside.AnimatorController")

// --- Transitions as text ---

using Comparison = AnimatorTransitions::Condition::Comparison;

// Splits "Moves < 5" at its comparison. The longer signs come first, since they begin with the shorter ones.
static AnimatorTransitions::Condition ParseCondition(const std::string &text) {
    static constexpr std::pair<std::string_view, Comparison> signs[] = {
        {"<=", Comparison::AtMost}, {">=", Comparison::AtLeast}, {"!=", Comparison::NotEqual},
        {"<", Comparison::Less},    {">", Comparison::Greater},  {"=", Comparison::Equal}};
    for (const auto &[sign, comparison] : signs) {
        // Searches the whole text for one sign before it tries the next. "Moves <= 5" splits at
        // "<=" into Moves and 5; if "<" were tried before it, "= 5" would be left, which is no
        // number.
        const size_t place = text.find(sign);
        if (place == std::string_view::npos)
            continue;
        const std::optional<double> number = TryParse<double>(Trim(text.substr(place + sign.size())));
        if (!number)
            throw FormatError("\"" + text + "\" compares with something that is no number");
        return {Trim(text.substr(0, place)), comparison, *number};
    }
    if (text.starts_with('!'))
        return {Trim(text.substr(1)), Comparison::IsNotSet};
    return {text, Comparison::IsSet};
}

// Reads the parts between commas in any order. "Moves < 5, fade 0.2" gives one condition, a fade
// of 0.2 and no exit time. If "end" and "at" both occur, the later one counts.
static AnimatorTransitions::Way ParseWay(std::string_view target, std::string_view text) {
    AnimatorTransitions::Way way{std::string(target)};
    const auto numberBehind = [](std::string_view part, std::string_view word) {
        // Without a number behind the word the result is null, and the part is then read as a
        // condition: "at rest" would ask for a parameter of that name.
        const bool fits = part.starts_with(word) && part.size() > word.size();
        return fits ? TryParse<float>(Trim(part.substr(word.size()))) : std::nullopt;
    };
    for (const std::string &untrimmed : Split(text, ',')) {
        const std::string part = Trim(untrimmed);
        if (part == "end")
            way.exitTime = 1;
        else if (const std::optional<float> time = numberBehind(part, "at "))
            way.exitTime = Math::Clamp01(*time);
        else if (const std::optional<float> seconds = numberBehind(part, "fade "))
            way.fade = std::max(0.0f, *seconds);
        else if (part.empty())
            throw FormatError("A transition needs a condition, such as \"end\"");
        else
            way.conditions.push_back(ParseCondition(part));
    }
    // A fade alone isn't enough, as nothing would say when to leave the state. "at 0" is, since an
    // exit time of 0 is still a value.
    if (way.conditions.empty() && !way.exitTime)
        throw FormatError("A transition needs a condition, such as \"end\"");
    return way;
}

AnimatorTransitions AnimatorTransitions::FromValue(const Value &value) {
    AnimatorTransitions transitions;
    transitions.source = value;
    if (value.IsNull())
        return transitions;
    for (const auto &[target, texts] : value.AsDictionary()) {
        // A single text is treated as a list of one. "Idle": ["end", "Skip"] makes two ways to
        // Idle, one with exit time 1 and one with the condition Skip.
        for (const Value &text : texts.IsList() ? texts.AsList() : List{texts})
            transitions.ways.push_back(ParseWay(target, text.AsText()));
    }
    return transitions;
}

// The longest chain of base controllers that is followed, as files may link them in a circle.
static constexpr int mostBases = 16;

// --- The graph ---

namespace {

// Turns a controller's definitions into flat arrays, and reports what doesn't fit together.
class GraphBuilder {
public:
    explicit GraphBuilder(const AnimatorController &controller) : controller(controller) {}

    // The value gives both the type and the initial value: false makes a Bool at 0, 20 an Int at
    // 20 and 0.5 a Float at 0.5. The texts "trigger" and "float" give only a type, and the initial
    // value stays 0.
    void AddParameter(std::string_view name, const Value &value) {
        AnimatorParameter parameter{std::string(name), name};
        if (value == Value("trigger"))
            parameter.type = AnimatorParameterType::Trigger;
        else if (value == Value("float"))
            parameter.type = AnimatorParameterType::Float;
        else if (value.Is<bool>())
            parameter.type = AnimatorParameterType::Bool;
        else if (value.IsInteger())
            parameter.type = AnimatorParameterType::Int;
        else if (value.IsNumber())
            parameter.type = AnimatorParameterType::Float;
        else
            return ReportParameter(parameter.name);
        if (!value.IsText())
            parameter.initial = Convert<double>(value);
        // Conditions find parameters by hash, so a second one with the same hash could never be
        // reached. It is left out.
        if (graph.FindParameter(parameter.hash))
            return Report("Parameter " + parameter.name + " has the name or hash of another one");
        graph.parameters.push_back(std::move(parameter));
    }

    // Adds all the layer's states before the first transition, so that a transition can lead to a
    // state further down. Each state's transitions end up in the order in which they are tried:
    // those from "any", its own, then those of the sub-machines around it, from the inside out.
    void AddLayer(const std::string &name, const std::vector<AnimatorStateDefinition> &states,
                  const AnimatorTransitions &any) {
        if (states.empty())
            return Report("Layer " + name + " has no states");
        const size_t first = graph.states.size();
        const Group &root = groups.emplace_back(Group{nullptr, states, name});
        AddStates(root);
        // This must come after AddStates, which takes the number of layers so far as the new
        // layer's index, and before AddTransitions, as FindTarget takes the last layer for the
        // current one.
        graph.layers.push_back({name, first});
        const size_t end = graph.states.size();
        for (size_t i = first; i < end; ++i)
            AddTransitions(i, any, root, true);
        for (size_t i = first; i < end; ++i) {
            AddTransitions(i, places[i].definition->transitions, *places[i].group, false);
            // A sub-machine's transitions are copied to each state within it, but their targets
            // are looked up from the group that holds the sub-machine.
            for (const Group *group = places[i].group; group->outer; group = group->outer)
                AddTransitions(i, group->definition->transitions, *group->outer, false);
        }
    }

    std::shared_ptr<const AnimatorGraph> Finish() { return std::make_shared<const AnimatorGraph>(std::move(graph)); }

private:
    // The states of a layer or a sub-machine.
    struct Group {
        const Group *outer;
        const std::vector<AnimatorStateDefinition> &states;
        std::string path;
        const AnimatorStateDefinition *definition = nullptr;
    };
    // Where the state with the same index in the graph came from. AddStates appends to both arrays
    // together, and AddLayer relies on it.
    struct Place {
        const AnimatorStateDefinition *definition;
        const Group *group;
    };

    // Walks the states depth first, so that those of a sub-machine lie together and its entry
    // state is the first of them. The sub-machine itself gets no state in the graph, only a group.
    void AddStates(const Group &group) {
        for (const AnimatorStateDefinition &definition : group.states) {
            const std::string path = group.path + "." + definition.name;
            if (!definition.states.empty()) {
                if (definition.clip)
                    Report(path + " has states of its own, so it can have no clip");
                AddStates(groups.emplace_back(Group{&group, definition.states, path, &definition}));
                continue;
            }
            if (FindByPath(path))
                Report(path + " has the name or hash of another state");
            graph.states.push_back({definition.name,
                                    definition.name,
                                    path,
                                    path,
                                    graph.layers.size(),
                                    definition.clip,
                                    definition.speed,
                                    definition.behaviours,
                                    {}});
            auto &behaviours = graph.states.back().behaviours;
            // Each step outwards inserts at the front: a state with C, in a sub-machine with B, in
            // another with A, ends up with A, B, C. The root group has no definition, which ends
            // the walk.
            for (const Group *outer = &group; outer && outer->definition; outer = outer->outer)
                behaviours.insert(behaviours.begin(), outer->definition->behaviours.begin(),
                                  outer->definition->behaviours.end());
            // A behaviour of a class that doesn't exist is null: the loader has reported it.
            std::erase(behaviours, nullptr);
            places.push_back({&definition, &group});
        }
    }

    std::optional<size_t> FindByPath(NameHash path) const {
        const auto found = std::ranges::find(graph.states, path, &AnimatorGraph::State::pathHash);
        return found == graph.states.end() ? std::nullopt : std::optional(size_t(found - graph.states.begin()));
    }

    // Looks `name`, which may be a path, up in `from` and then in each group around it. If none has it, any state of
    // the layer with this name will do, unless there are several. The name of a sub-machine stands for its first state.
    std::optional<size_t> FindTarget(const std::string &name, const Group &from) const {
        // From Base.Jump, the name Land is tried as Base.Jump.Land and then as Base.Land, so the
        // nearest state wins.
        for (const Group *group = &from; group; group = group->outer) {
            const std::string path = group->path + "." + name;
            const auto begins = [&path](const AnimatorGraph::State &state) {
                // The dot keeps Base.Jump from matching Base.Jumping. For a sub-machine, the first
                // state below its path is found, which is its entry.
                const bool isBelow = state.path.size() > path.size() && state.path[path.size()] == '.';
                return state.path == path || (isBelow && state.path.starts_with(path));
            };
            const auto found = std::ranges::find_if(graph.states, begins);
            if (found != graph.states.end())
                return size_t(found - graph.states.begin());
        }
        const auto isNamed = [&](const AnimatorGraph::State &state) {
            return state.layer + 1 == graph.layers.size() && state.name == name;
        };
        if (std::ranges::count_if(graph.states, isNamed) != 1)
            return std::nullopt;
        return size_t(std::ranges::find_if(graph.states, isNamed) - graph.states.begin());
    }

    void AddTransitions(size_t state, const AnimatorTransitions &transitions, const Group &from, bool isFromAny) {
        for (const AnimatorTransitions::Way &way : transitions.ways) {
            const std::optional<size_t> target = FindTarget(way.target, from);
            AnimatorGraph::Transition transition{0, {}, way.exitTime, way.fade, isFromAny, false};
            if (!target) {
                Report("There is no state " + way.target + " to go to from " + from.path);
                continue;
            }
            transition.target = *target;
            for (const AnimatorTransitions::Condition &condition : way.conditions)
                AddCondition(condition, transition);
            // AddCondition adds nothing when it reports a problem, so a lower count means that a
            // condition was rejected. The transition is then dropped as a whole, since with fewer
            // conditions it would be taken too easily.
            if (transition.conditions.size() == way.conditions.size())
                graph.states[state].transitions.push_back(std::move(transition));
        }
    }

    void AddCondition(const AnimatorTransitions::Condition &condition, AnimatorGraph::Transition &transition) {
        const std::optional<size_t> parameter = graph.FindParameter(condition.parameter);
        if (!parameter)
            return Report("There is no parameter " + condition.parameter);
        const AnimatorParameterType type = graph.parameters[*parameter].type;
        const bool isNumber = type == AnimatorParameterType::Float || type == AnimatorParameterType::Int;
        const bool compares = condition.comparison != Comparison::IsSet && condition.comparison != Comparison::IsNotSet;
        // Rejects both mismatches: "Moves" alone for an Int, and "Paused < 1" for a Bool.
        if (isNumber != compares)
            return Report("Parameter " + condition.parameter +
                          (isNumber ? " needs a number to compare with" : " is no number"));
        transition.usesTrigger |= type == AnimatorParameterType::Trigger && condition.comparison == Comparison::IsSet;
        // The number is rounded like the parameter that it is compared with.
        const double number = type == AnimatorParameterType::Float ? float(condition.number) : condition.number;
        transition.conditions.push_back({condition.comparison, *parameter, number});
    }

    void ReportParameter(const std::string &name) {
        // The parameter counts as reported, so that it isn't reported again as missing where it is used.
        told.insert("There is no parameter " + name);
        Report("It is neither \"trigger\", \"float\" nor a bool or number", {"parameters", name});
    }

    // Each problem is reported once. A wrong target in "any" would otherwise be told for each
    // state of the layer.
    void Report(const std::string &problem, const std::vector<Value> &path = {}) {
        if (told.insert(problem).second)
            ContentLoader::Current().ReportProblem(controller, path, problem);
    }

    const AnimatorController &controller;
    AnimatorGraph graph;
    // A deque, since groups and places point into it, and appending to a deque leaves its elements
    // where they are.
    std::deque<Group> groups;
    std::vector<Place> places;
    std::set<std::string> told;
};

}

std::optional<size_t> AnimatorGraph::FindParameter(NameHash name) const {
    const auto found = std::ranges::find(parameters, name, &AnimatorParameter::hash);
    return found == parameters.end() ? std::nullopt : std::optional(size_t(found - parameters.begin()));
}

std::optional<size_t> AnimatorGraph::FindState(NameHash state, size_t layer) const {
    const auto fits = [&](const State &other) {
        return other.layer == layer && (other.hash == state || other.pathHash == state);
    };
    const auto found = std::ranges::find_if(states, fits);
    return found == states.end() ? std::nullopt : std::optional(size_t(found - states.begin()));
}

void AnimatorController::OnLoaded() {
    if (base)
        return;
    GraphBuilder builder(*this);
    // Parameters come before layers, because conditions are resolved to parameter indices as the
    // layers are added.
    for (const auto &[name, value] : parameters)
        builder.AddParameter(name, value);
    // A controller with neither states nor layers goes through here too, so that the missing
    // states are reported. With only "layers", there is no Base layer.
    if (!states.empty() || layers.empty())
        builder.AddLayer("Base", states, any);
    for (const AnimatorLayerDefinition &layer : layers)
        builder.AddLayer(layer.name, layer.states, layer.any);
    graph = builder.Finish();
}

// Follows the bases to the controller that has none, whose graph is shared. In a circle it gives
// up after 16 steps, at a controller that has a base and so built no graph.
std::shared_ptr<const AnimatorGraph> AnimatorController::Graph() const {
    const AnimatorController *level = this;
    for (int depth = 0; level && level->base && depth < mostBases; ++depth)
        level = level->base.Get();
    return level->graph;
}

// --- Replaced clips ---

Owned<AnimatorController> AnimatorController::Over(AnimatorController &base) {
    Owned<AnimatorController> controller = CreateAsset<AnimatorController>(base.Name());
    controller->base = &base;
    return controller;
}

AnimationClip *AnimatorController::Clip(std::string_view originalName) const {
    const std::shared_ptr<const AnimatorGraph> machine = Graph();
    for (const AnimatorGraph::State &state : machine ? machine->states : std::vector<AnimatorGraph::State>()) {
        if (state.clip && state.clip->Name() == originalName)
            return ClipInPlaceOf(state.clip);
    }
    return nullptr;
}

void AnimatorController::SetClip(std::string_view originalName, AnimationClip *clip) {
    // A null is stored as an entry of its own, which differs from having no entry: ClipInPlaceOf
    // then returns null, not the original.
    clips[std::string(originalName)] = clip;
}

// The nearest controller with an entry wins, this one before its bases. Each level is asked for
// the original's name, so a replacement isn't itself replaced: with Idle to A here and A to B in
// the base, Idle gives A.
AnimationClip *AnimatorController::ClipInPlaceOf(const Ref<AnimationClip> &original) const {
    const AnimatorController *level = this;
    for (int depth = 0; original && level && depth < mostBases; ++depth, level = level->base.Get()) {
        if (const auto own = level->clips.find(original->Name()); own != level->clips.end())
            return own->second.Get();
    }
    return original.Get();
}

}
