#include "Hostside/Animation/Animator.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimatorConditions.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

namespace Hostside {

static constexpr int mostTransitions = 32;

struct Animator::Move {
    size_t target;
    float fade = 0;
    float normalizedTime = 0;
    const AnimatorGraph::Transition *transition = nullptr;
};

struct Animator::Layer {
    static constexpr size_t none = size_t(-1);

    size_t state = none;
    // Whether OnStateEntered has been called for the state. Then OnStateExited will be called, too.
    bool isEntered = false;
    // The time in the clip, in seconds. It keeps rising while the clip loops.
    double time = 0;
    // The exit time that a looping clip has just reached, as a fraction of its length. Only set if the transition at
    // this time may be taken.
    std::optional<float> reached;
    // The time up to which the clip's calls have been made.
    double calledUpTo = 0;

    // The state that is being faded out.
    size_t old = none;
    double oldTime = 0;
    double fade = 0;
    double faded = 0;
    float shownWeight = 0;

    // The pose that this layer has given to the object. The object is only changed when the pose changes.
    const AnimationClip *posedClip = nullptr;
    double posedTime = 0;

    std::optional<Move> request;
};

struct Animator::Parameter {
    double value;
    // The layers that have used the trigger in this advance, one bit for each: every layer may use it.
    uint32_t usedBy = 0;
};

struct Animator::Machine {
    explicit Machine(std::shared_ptr<const AnimatorGraph> newGraph) : graph(std::move(newGraph)) {
        layers.resize(graph->layers.size());
        ResetParameters();
        for (const AnimatorGraph::State &state : graph->states) {
            for (const std::shared_ptr<const AnimatorBehaviour> &prototype : state.behaviours) {
                const Instance original = Instance::Of(const_cast<AnimatorBehaviour &>(*prototype));
                std::unique_ptr<AnimatorBehaviour> own(original.Class().New<AnimatorBehaviour>());
                CopyContext context;
                CopyFields(Instance::Of(*own), original, context);
                behaviours.push_back({size_t(&state - graph->states.data()), std::move(own)});
            }
        }
    }

    void ResetParameters() {
        values.clear();
        for (const AnimatorParameter &parameter : graph->parameters)
            values.push_back({parameter.initial});
    }

    struct Behaviour {
        size_t state;
        std::unique_ptr<AnimatorBehaviour> object;
    };

    const std::shared_ptr<const AnimatorGraph> graph;
    std::vector<Parameter> values;
    std::vector<Layer> layers;
    // In the order of their states.
    std::vector<Behaviour> behaviours;
    // Whether OnEnabled has been called on the behaviours, and OnDisabled not yet.
    bool isEnabled = false;
    // Counts how often the machine has left all its states to begin anew. When this changes, a running advance must
    // stop.
    int beginnings = 0;
    ClipRig rig;
    // Whether an earlier layer has changed the pose in this advance.
    bool hasMoved = false;
};

static uint32_t LayerBit(const AnimatorGraph::State &state) { return 1u << (state.layer & 31); }

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::Describe(TypeDescription<Animator> type) {
    type.Base<Component>().Fields<&Animator::controller, &Animator::speed, &Animator::keepsState>();
}
DESCRIBED_TYPE(Animator, "Hostside.Animator")

void Animator::OnEnabled() { AnimationLoop::Current().Add(*this); }

void Animator::OnDisabled() {
    AnimationLoop::Current().Remove(*this);
    const std::shared_ptr<Machine> present = machine;
    if (!present)
        return;
    const bool isDeactivated = !Host()->IsActiveInHierarchy() && !Host()->IsEnding();
    if (isDeactivated && !keepsState)
        LeaveAll(*present);
    TellEnabled(*present, false);
}

void Animator::SetController(AnimatorController *newController) {
    controller = newController;
    const std::shared_ptr<const AnimatorGraph> graph = newController ? newController->Graph() : nullptr;
    if (!machine || machine->graph == graph)
        return;
    const std::shared_ptr<Machine> left = std::exchange(machine, nullptr);
    LeaveAll(*left);
    TellEnabled(*left, false);
}

Animator::Machine *Animator::GetMachine() const {
    if (!machine && controller) {
        if (std::shared_ptr<const AnimatorGraph> graph = controller->Graph())
            machine = std::make_shared<Machine>(std::move(graph));
    }
    return machine.get();
}

// --- Parameters ---

const std::vector<AnimatorParameter> &Animator::Parameters() const {
    static const std::vector<AnimatorParameter> none;
    return GetMachine() ? machine->graph->parameters : none;
}

Animator::Parameter *Animator::Find(NameHash parameter, AnimatorParameterType type) const {
    const std::optional<size_t> index = GetMachine() ? machine->graph->FindParameter(parameter) : std::nullopt;
    return index && machine->graph->parameters[*index].type == type ? &machine->values[*index] : nullptr;
}

double Animator::Get(NameHash parameter, AnimatorParameterType type) const {
    const Parameter *found = Find(parameter, type);
    return found ? found->value : 0;
}

void Animator::Set(NameHash parameter, AnimatorParameterType type, double value) {
    if (Parameter *found = Find(parameter, type))
        *found = {value};
}

std::vector<std::string> Animator::PendingTriggers() const {
    std::vector<std::string> names;
    for (const AnimatorParameter &parameter : Parameters()) {
        const Parameter &state = machine->values[size_t(&parameter - Parameters().data())];
        if (parameter.type == AnimatorParameterType::Trigger && state.value != 0 && state.usedBy == 0)
            names.push_back(parameter.name);
    }
    return names;
}

// --- States ---

int Animator::LayerCount() const { return GetMachine() ? int(machine->layers.size()) : 0; }

const std::string &Animator::LayerName(int layer) const {
    static const std::string none;
    return FindLayer(layer) ? machine->graph->layers[size_t(layer)].name : none;
}

Animator::Layer *Animator::FindLayer(int layer) const {
    return layer >= 0 && layer < LayerCount() ? &machine->layers[size_t(layer)] : nullptr;
}

bool Animator::HasState(NameHash state, int layer) const {
    return FindLayer(layer) && machine->graph->FindState(state, size_t(layer));
}

AnimatorStateInfo Animator::CurrentState(int layer) const {
    const Layer *found = FindLayer(layer);
    return found && found->state != Layer::none ? InfoOf(*machine, found->state, found->time) : AnimatorStateInfo();
}

bool Animator::IsInTransition(int layer) const {
    const Layer *found = FindLayer(layer);
    return found && found->old != Layer::none;
}

AnimationClip *Animator::ClipOf(const Machine &of, size_t state) const {
    const Ref<AnimationClip> &original = of.graph->states[state].clip;
    return controller ? controller->ClipInPlaceOf(original) : original.Get();
}

AnimatorStateInfo Animator::InfoOf(const Machine &of, size_t state, double time) const {
    const AnimatorGraph::State &definition = of.graph->states[state];
    const AnimationClip *clip = ClipOf(of, state);
    const float length = clip ? clip->Length() : 0;
    return {.name = definition.name,
            .nameHash = definition.hash.value,
            .pathHash = definition.pathHash.value,
            .layer = int(definition.layer),
            .normalizedTime = length > 0 ? float(time / length) : 1,
            .length = definition.speed > 0 ? length / definition.speed : length,
            .loops = clip && clip->IsLooping()};
}

void Animator::CrossFade(NameHash state, float seconds, int layer, float normalizedTime) {
    Layer *found = FindLayer(layer);
    const std::optional<size_t> target = found ? machine->graph->FindState(state, size_t(layer)) : std::nullopt;
    if (target)
        found->request = Move{*target, seconds, normalizedTime};
    else
        Console::Warning("The animator of \"" + Name() + "\" has no such state on layer " + std::to_string(layer));
}

// --- Behaviours ---

std::vector<AnimatorBehaviour *> Animator::AllBehaviours() const {
    std::vector<AnimatorBehaviour *> all;
    if (GetMachine())
        std::ranges::transform(machine->behaviours, std::back_inserter(all),
                               [](const Machine::Behaviour &behaviour) { return behaviour.object.get(); });
    return all;
}

void Animator::TellEnabled(Machine &of, bool isEnabled) {
    if (std::exchange(of.isEnabled, isEnabled) == isEnabled)
        return;
    for (const Machine::Behaviour &behaviour : of.behaviours)
        Guarded([&] { isEnabled ? behaviour.object->OnEnabled(*this) : behaviour.object->OnDisabled(*this); });
}

void Animator::Call(const Machine &of, Hook hook, size_t state, double time) {
    const auto own = std::ranges::equal_range(of.behaviours, state, {}, &Machine::Behaviour::state);
    if (own.empty())
        return;
    const AnimatorStateInfo info = InfoOf(of, state, time);
    for (const Machine::Behaviour &behaviour : own) {
        // A behaviour may have destroyed the animator. Then no further behaviour is called.
        if (IsAlive())
            Guarded([&] { (*behaviour.object.*hook)(*this, info); });
    }
}

// --- Advancing ---

void Animator::Animate(float deltaTime) { Run(deltaTime, true); }

void Animator::Advance(float seconds) { Run(seconds, false); }

void Animator::Rebind() {
    const std::shared_ptr<Machine> present = machine;
    if (!present)
        return;
    present->rig.Clear();
    LeaveAll(*present);
}

void Animator::Run(float seconds, bool isFrame) {
    if (!GetMachine() || !Host()->IsActiveInHierarchy())
        return;
    // Shared, since a callback may exchange the machine.
    const std::shared_ptr<Machine> running = machine;
    TellEnabled(*running, true);
    running->rig.Begin();
    running->hasMoved = false;
    const int beginning = running->beginnings;
    for (size_t i = 0; i < running->layers.size() && GoesOn(*running, beginning); ++i)
        Follow(*running, running->layers[i], std::max(0.0, double(seconds) * speed), isFrame);
    for (Parameter &parameter : running->values) {
        if (parameter.usedBy != 0)
            parameter = {0};
    }
}

bool Animator::IsCurrent(const Machine &running, int beginning) const {
    return running.beginnings == beginning && machine.get() == &running && IsAlive();
}

bool Animator::GoesOn(const Machine &running, int beginning) const {
    return IsCurrent(running, beginning) && Host()->IsActiveInHierarchy();
}

void Animator::Follow(Machine &running, Layer &layer, double seconds, bool isFrame) {
    const int beginning = running.beginnings;
    bool isUpdated = layer.isEntered;
    layer.reached.reset();
    if (layer.state == Layer::none) {
        const size_t first = running.graph->layers[size_t(&layer - running.layers.data())].firstState;
        Take(running, layer, std::exchange(layer.request, {}).value_or(Move{first}));
        // The state begins in this frame, so none of the frame's time has passed for it.
        seconds = isFrame ? 0 : seconds;
    } else if (!layer.isEntered)
        Enter(running, layer);

    // Whether to look for transitions before time passes. In a frame, time passes first, since it went by before the
    // frame's code changed the parameters. When the game calls Advance itself, transitions come first.
    bool looksFirst = !isFrame;
    for (int transitions = 0; GoesOn(running, beginning);) {
        std::optional<Move> move = looksFirst ? FindMove(running, layer) : std::nullopt;
        looksFirst = true;
        if (!move) {
            Pass(running, layer, seconds);
            if (GoesOn(running, beginning) && std::exchange(isUpdated, false))
                Update(running, layer);
            if (!GoesOn(running, beginning))
                return;
            move = FindMove(running, layer);
        }
        if (!move && seconds <= 0)
            return;
        if (!move)
            continue;
        if (transitions++ == mostTransitions)
            return;
        isUpdated = false;
        Take(running, layer, *move);
    }
}

// Lets time pass in the current state: up to the first point at which the state may be left or a fade ends, otherwise
// all of it.
void Animator::Pass(Machine &running, Layer &layer, double &seconds) {
    const AnimatorGraph::State &state = running.graph->states[layer.state];
    const AnimationClip *clip = ClipOf(running, layer.state);
    const double length = clip ? clip->Length() : 0;
    const bool loops = clip && clip->IsLooping();
    const bool isFading = layer.old != Layer::none;

    double passed = seconds;
    layer.reached.reset();
    if (isFading)
        passed = std::min(passed, std::max(0.0, layer.fade - layer.faded));
    for (const AnimatorGraph::Transition &transition : state.transitions) {
        if (isFading || !transition.exitTime || length <= 0 || state.speed <= 0 || !Holds(running, layer, transition))
            continue;
        double point = *transition.exitTime * length;
        if (loops)
            point += length * std::max(0.0, std::floor((layer.time - point) / length + closeEnough) + 1);
        const double wait = (point - layer.time) / state.speed;
        if (wait <= 0 || wait > passed + closeEnough || (layer.reached && wait >= passed))
            continue;
        passed = std::min(wait, seconds);
        layer.reached = transition.exitTime;
    }

    seconds -= passed;
    layer.time += passed * state.speed;
    if (!loops && layer.time > length - closeEnough)
        layer.time = length;
    layer.oldTime += isFading ? passed * running.graph->states[layer.old].speed : 0;
    layer.faded += passed;

    Pose(running, layer, clip);
    if (clip)
        MakeCalls(*Host(), *clip, std::exchange(layer.calledUpTo, layer.time), layer.time, clip->Wrap());
    if (isFading && layer.faded >= layer.fade - closeEnough)
        EndFade(running, layer);
}

void Animator::Pose(Machine &running, Layer &layer, const AnimationClip *clip) {
    const bool isFading = layer.old != Layer::none;
    if (!isFading && !running.hasMoved && layer.posedClip == clip && layer.posedTime == layer.time)
        return;
    layer.posedClip = clip;
    layer.posedTime = layer.time;
    running.hasMoved = true;
    const float weight = isFading ? Math::Clamp01(float(layer.faded / layer.fade)) : 1;
    const float previousWeight = std::exchange(layer.shownWeight, weight);
    if (const AnimationClip *old = isFading ? ClipOf(running, layer.old) : nullptr)
        running.rig.Apply(*Host(), *old, old->TimeWithin(layer.oldTime, old->Wrap()));
    if (clip)
        running.rig.Apply(*Host(), *clip, clip->TimeWithin(layer.time, clip->Wrap()), weight,
                          isFading ? previousWeight : 0);
}

void Animator::Update(Machine &running, Layer &layer) {
    const int beginning = running.beginnings;
    if (layer.old != Layer::none)
        Call(running, &AnimatorBehaviour::OnStateUpdated, layer.old, layer.oldTime);
    if (running.beginnings == beginning)
        Call(running, &AnimatorBehaviour::OnStateUpdated, layer.state, layer.time);
}

// --- Transitions ---

bool Animator::Holds(const Machine &running, const Layer &layer, const AnimatorGraph::Transition &transition) const {
    if (transition.isFromAny && transition.target == layer.state && !transition.usesTrigger)
        return false;
    const uint32_t layerBit = LayerBit(running.graph->states[layer.state]);
    return std::ranges::all_of(transition.conditions, [&](const AnimatorGraph::Condition &condition) {
        // A trigger counts as 0 for a layer that has used it. Other parameters are never used up.
        const auto &[value, usedBy] = running.values[condition.parameter];
        return IsMet(condition, (usedBy & layerBit) == 0 ? value : 0);
    });
}

// Whether the clip has reached the time at which the transition may be taken.
bool Animator::IsAtExit(const Machine &running, const Layer &layer, const AnimatorGraph::Transition &transition) const {
    const AnimationClip *clip = ClipOf(running, layer.state);
    if (!transition.exitTime || !clip || clip->Length() <= 0)
        return true;
    if (clip->IsLooping())
        return layer.reached == transition.exitTime;
    return layer.time >= *transition.exitTime * clip->Length() - closeEnough;
}

// The layer's next transition or requested state. A running fade is not interrupted, unless the game asks for a state.
std::optional<Animator::Move> Animator::FindMove(const Machine &running, const Layer &layer) const {
    if (layer.request || layer.old != Layer::none)
        return layer.request;
    for (const AnimatorGraph::Transition &transition : running.graph->states[layer.state].transitions) {
        if (Holds(running, layer, transition) && IsAtExit(running, layer, transition))
            return Move{transition.target, transition.fade, 0, &transition};
    }
    return std::nullopt;
}

void Animator::Take(Machine &running, Layer &layer, const Move &move) {
    const int beginning = running.beginnings;
    layer.request.reset();
    if (move.transition)
        UseTriggers(running, layer, *move.transition);
    EndFade(running, layer);
    if (!IsCurrent(running, beginning))
        return;

    const size_t left = layer.isEntered ? layer.state : Layer::none;
    const double leftTime = layer.time;
    const AnimationClip *clip = ClipOf(running, move.target);
    layer.state = move.target;
    layer.isEntered = false;
    layer.time = clip ? move.normalizedTime * clip->Length() : 0;
    layer.calledUpTo = std::nextafter(layer.time, -1);
    layer.posedClip = nullptr;
    // A state doesn't fade into itself: one visit ends before the next one begins.
    if (move.fade > 0 && left != Layer::none && left != move.target) {
        layer.old = left;
        layer.oldTime = leftTime;
        layer.fade = move.fade;
        layer.faded = 0;
        layer.shownWeight = 0;
    } else if (left != Layer::none)
        Call(running, &AnimatorBehaviour::OnStateExited, left, leftTime);
    // If a callback has deactivated the object, the state is entered once the object is active again.
    if (GoesOn(running, beginning))
        Enter(running, layer);
}

void Animator::UseTriggers(Machine &running, const Layer &layer, const AnimatorGraph::Transition &transition) {
    for (const AnimatorGraph::Condition &condition : transition.conditions) {
        if (running.graph->parameters[condition.parameter].type == AnimatorParameterType::Trigger)
            running.values[condition.parameter].usedBy |= LayerBit(running.graph->states[layer.state]);
    }
}

void Animator::Enter(Machine &running, Layer &layer) {
    // A callback may have advanced the machine and entered the state already.
    if (!std::exchange(layer.isEntered, true))
        Call(running, &AnimatorBehaviour::OnStateEntered, layer.state, layer.time);
}

void Animator::EndFade(Machine &running, Layer &layer) {
    if (const size_t old = std::exchange(layer.old, Layer::none); old != Layer::none)
        Call(running, &AnimatorBehaviour::OnStateExited, old, layer.oldTime);
}

// Resets the machine before it calls the behaviours, so that the reset doesn't undo what they set on exit.
void Animator::LeaveAll(Machine &running) {
    std::vector<std::pair<size_t, double>> open;
    for (Layer &layer : running.layers) {
        if (layer.old != Layer::none)
            open.emplace_back(layer.old, layer.oldTime);
        if (layer.isEntered)
            open.emplace_back(layer.state, layer.time);
        layer = {};
    }
    running.ResetParameters();
    ++running.beginnings;
    for (const auto &[state, time] : open)
        Call(running, &AnimatorBehaviour::OnStateExited, state, time);
}

}
