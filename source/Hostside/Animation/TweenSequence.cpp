#include "Hostside/Animation/TweenSequence.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Animation/AnimationLoop.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"

#include <algorithm>
#include <string>
#include <vector>

namespace Hostside {

// One run of a sequence, which all copies of its TweenSequence refer to.
class TweenRun {
public:
    void Add(double start, const TweenStep &step) {
        lastStart = start;
        const double length = step.loops < 0 ? double(Math::Infinity) : double(step.duration) * step.loops;
        entries.push_back({start + step.delay, length, step});
        duration = std::max(duration, start + step.delay + length);
    }
    void AddCallback(double start, Action callback) {
        callbacks.push_back({start, std::move(callback)});
        std::ranges::stable_sort(callbacks, {}, &Callback::time);
        duration = std::max(duration, start);
    }

    // Called in each frame. No time passes in the frame in which the sequence was made.
    void Animate(float deltaTime) {
        if (HasLostEverything())
            return End(false);
        Advance(startFrame == FrameTime::FrameCount() ? 0 : deltaTime);
    }
    void Complete() {
        if (loops < 0 || std::isinf(duration))
            return End(false);
        Advance(double(delay) - waited + duration * (loops - cycle) - time + 1);
    }
    void End(bool isComplete);

    bool Concerns(const Object *target) const;

    double duration = 0;
    double lastStart = 0;
    float delay = 0;
    int loops = 1;
    bool turns = false;
    TweenEase ease = EaseKind::Linear;
    std::string id;
    bool isLinked = false;
    Ref<SceneObject> link;
    std::vector<Action> onComplete;
    std::vector<Action> onEnded;
    bool isOver = false;

private:
    struct Entry {
        double start;
        double length;
        TweenStep step;
        // The values when the step began.
        std::optional<Numbers> from;
        float shown = -1;
    };
    struct Callback {
        double time;
        Action action;
    };

    bool HasLostEverything() const;
    void Advance(double seconds);
    void Show(double from, double to);
    void ShowEntry(size_t index, double time);
    double PlaceAt(double roundTime) const;
    bool IsBackwards() const { return turns && cycle % 2 != 0; }

    std::vector<Entry> entries;
    std::vector<Callback> callbacks;
    const int startFrame = FrameTime::FrameCount();
    double waited = 0;
    // The time in the current round; each loop is a round.
    double time = 0;
    double shownUpTo = -1;
    int cycle = 0;
};

namespace {

// All running sequences. They run after the animators, so that they can override what an animator has set.
class TweenList final : public Target {
public:
    TweenList() {
        AnimationLoop::Current();
        FrameLoop::Current().AddStep(FramePhase::Animate, Delegate(this, &TweenList::Animate));
    }

    template <typename F>
    void ForEach(const F &action) {
        for (size_t i = 0, count = runs.size(); i < count; ++i) {
            // By index, since the action may add more runs.
            const std::shared_ptr<TweenRun> run = runs[i];
            if (!run->isOver)
                Guarded([&] { action(*run); });
        }
    }
    void Animate() {
        ForEach([deltaTime = FrameTime::Delta()](TweenRun &run) { run.Animate(deltaTime); });
        std::erase_if(runs, [](const std::shared_ptr<TweenRun> &run) { return run->isOver; });
    }

    std::vector<std::shared_ptr<TweenRun>> runs;
};

constinit ProcessWide<TweenList> tweens;

}

// --- Running sequences ---

bool TweenRun::HasLostEverything() const {
    if (isLinked && !link)
        return true;
    const auto isLost = [](const Entry &entry) {
        return entry.step.action->HasTarget() && !entry.step.action->Target();
    };
    return !entries.empty() && std::ranges::all_of(entries, isLost);
}

bool TweenRun::Concerns(const Object *target) const {
    if (isLinked && link.Get() == target)
        return true;
    return std::ranges::any_of(entries, [target](const Entry &entry) {
        const Component *moved = entry.step.action->Target();
        return moved && (moved == target || moved->Host() == target);
    });
}

void TweenRun::End(bool isComplete) {
    if (std::exchange(isOver, true))
        return;
    // The callbacks are taken out of the run, since they may hold its handle, which would keep the run for ever.
    const std::vector<Action> completed = std::exchange(onComplete, {});
    const std::vector<Action> ended = std::exchange(onEnded, {});
    entries.clear();
    callbacks.clear();
    for (const Action &callback : isComplete ? completed : std::vector<Action>())
        Guarded(callback);
    for (const Action &callback : ended)
        Guarded(callback);
}

void TweenRun::Advance(double seconds) {
    const double wait = std::min(seconds, delay - waited);
    waited += wait;
    if (waited < delay - closeEnough)
        return;
    time += seconds - wait;
    while (!isOver) {
        const bool isAtEnd = time >= duration - closeEnough;
        const double place = isAtEnd ? duration : time;
        Show(std::exchange(shownUpTo, place), place);
        if (!isAtEnd || isOver)
            return;
        ++cycle;
        if ((loops >= 0 && cycle >= loops) || duration <= 0)
            return End(true);
        time = std::max(0.0, time - duration);
        shownUpTo = -1;
        // Exactly at the end of a round, this frame still shows that end. The next frame begins the new round.
        if (time <= closeEnough)
            return;
        // If many rounds pass within one frame, only the last one is shown.
        const int rounds = int(std::min(time / duration, 1e6));
        const int skipped = loops < 0 ? rounds : std::min(rounds, loops - cycle - 1);
        cycle += skipped;
        time -= skipped * duration;
    }
}

// Converts the time in the current round into a time in the sequence: applies the ease, and counts from the end on the
// way back.
double TweenRun::PlaceAt(double roundTime) const {
    const bool isBent = duration > 0 && !std::isinf(duration);
    const double place = isBent ? ease(float(roundTime / duration)) * duration : roundTime;
    return IsBackwards() ? duration - place : place;
}

void TweenRun::Show(double from, double to) {
    const bool isBackwards = IsBackwards();
    const double place = PlaceAt(to);
    const double before = from >= 0 ? PlaceAt(from) : isBackwards ? duration + 1 : -1;
    // A new round first puts all steps back to their start; with `turns`, playing backwards does that. The first step
    // comes last: if several change the same value, its start has to win.
    if (from < 0 && cycle > 0 && !turns) {
        for (size_t i = entries.size(); !isOver && i-- > 0;)
            ShowEntry(i, 0);
    }
    for (size_t i = 0; i < entries.size(); ++i) {
        const size_t index = isBackwards ? entries.size() - 1 - i : i;
        if (isBackwards || place >= entries[index].start - closeEnough)
            ShowEntry(index, place - entries[index].start);
    }
    for (size_t i = 0; i < callbacks.size(); ++i) {
        const auto &[time, action] = callbacks[isBackwards ? callbacks.size() - 1 - i : i];
        const bool isPassed = isBackwards ? time < before - closeEnough && time >= place - closeEnough
                                          : time > before + closeEnough && time <= place + closeEnough;
        if (isPassed)
            Guarded(Action(action));
    }
}

void TweenRun::ShowEntry(size_t index, double time) {
    Entry &entry = entries[index];
    const std::shared_ptr<const TweenAction> action = entry.step.action;
    if (action->HasTarget() && !action->Target())
        return;
    if (!entry.from)
        entry.from = action->Begin();

    // The moment between two rounds of the step shows the end of the first, not the beginning of the second.
    const double length = entry.step.duration;
    const bool isAtEnd = time >= entry.length - closeEnough;
    const double round = isAtEnd ? entry.step.loops - 1 : std::max(0.0, std::ceil((time - closeEnough) / length) - 1);
    const double part = isAtEnd ? 1 : std::clamp(time / length - round, 0.0, 1.0);
    const bool isWayBack = entry.step.goesBack && std::fmod(round, 2) != 0;
    const float way = entry.step.ease(float(isWayBack ? 1 - part : part));
    if (std::exchange(entry.shown, way) != way)
        action->Apply(Numbers(*entry.from), way);
}

// --- Building and controlling sequences ---

TweenRun &TweenSequence::Run() {
    if (IsOver()) {
        run = std::make_shared<TweenRun>();
        tweens.Get().runs.push_back(run);
    }
    return *run;
}

TweenSequence &TweenSequence::Append(const TweenStep &step) {
    Run().Add(Run().duration, step);
    return *this;
}

TweenSequence &TweenSequence::Join(const TweenStep &step) {
    Run().Add(Run().lastStart, step);
    return *this;
}

TweenSequence &TweenSequence::Insert(float seconds, const TweenStep &step) {
    Run().Add(seconds, step);
    return *this;
}

TweenSequence &TweenSequence::AppendInterval(float seconds) {
    Run().lastStart = Run().duration;
    Run().duration += seconds;
    return *this;
}

TweenSequence &TweenSequence::AppendCallback(Action callback) {
    Run().AddCallback(Run().duration, std::move(callback));
    return *this;
}

TweenSequence &TweenSequence::InsertCallback(float seconds, Action callback) {
    Run().AddCallback(seconds, std::move(callback));
    return *this;
}

TweenSequence &TweenSequence::SetDelay(float seconds) {
    Run().delay = seconds;
    return *this;
}

TweenSequence &TweenSequence::SetLoops(int count, bool goesBack) {
    Run().loops = count;
    Run().turns = goesBack;
    return *this;
}

TweenSequence &TweenSequence::SetEase(TweenEase ease) {
    Run().ease = std::move(ease);
    return *this;
}

TweenSequence &TweenSequence::LinkTo(SceneObject *object) {
    Run().isLinked = true;
    Run().link = object;
    return *this;
}

TweenSequence &TweenSequence::SetId(std::string_view id) {
    Run().id = id;
    return *this;
}

TweenSequence &TweenSequence::OnComplete(Action callback) {
    Run().onComplete.push_back(std::move(callback));
    return *this;
}

TweenSequence &TweenSequence::OnEnded(Action callback) {
    Run().onEnded.push_back(std::move(callback));
    return *this;
}

// Complete and Kill keep the run alive, since its callbacks may destroy this handle.
void TweenSequence::Complete() {
    if (const std::shared_ptr<TweenRun> present = run; !IsOver())
        present->Complete();
}

void TweenSequence::Kill() {
    if (const std::shared_ptr<TweenRun> present = run; !IsOver())
        present->End(false);
}

bool TweenSequence::IsOver() const { return !run || run->isOver; }

bool TweenSequence::CallWhenOver(const Action &callback) {
    if (IsOver())
        return false;
    run->onEnded.push_back(callback);
    return true;
}

void KillTweens(std::string_view id) {
    tweens.Get().ForEach([id](TweenRun &run) {
        if (run.id == id)
            run.End(false);
    });
}

void KillTweens(const Object *target) {
    tweens.Get().ForEach([target](TweenRun &run) {
        if (target && run.Concerns(target))
            run.End(false);
    });
}

}
