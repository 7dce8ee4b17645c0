#pragma once

#include "Hostside/Animation/TweenStep.h"
#include "Hostside/Frames/Routine.h"

#include <memory>
#include <string_view>

namespace Hostside {

class TweenRun;

// Movements one after the other, made by code. The sequence runs by itself from the frame in which it is made:
//
//     TweenSequence reward;
//     reward.Append(TweenStep::Move(icon, chest, 1).SetEase(EaseKind::InBack))
//         .Join(TweenStep::Scale(icon, Vector3::Zero, 1))
//         .AppendInterval(0.3f)
//         .AppendCallback(Delegate(this, &RewardView::OnCollected));
//     co_await reward;
//
// A step whose object was destroyed does nothing any more, and a sequence that has nothing left to move ends. A
// TweenSequence is a handle: copies mean the same run. Adding to a sequence that is over begins a new run.
class TweenSequence final : public IWaitable {
public:
    // Adds a step after everything so far.
    TweenSequence &Append(const TweenStep &step);
    // Adds a step that begins together with the one that was appended last.
    TweenSequence &Join(const TweenStep &step);
    TweenSequence &Insert(float seconds, const TweenStep &step);
    TweenSequence &AppendInterval(float seconds);
    TweenSequence &AppendCallback(Action callback);
    TweenSequence &InsertCallback(float seconds, Action callback);

    // Waits before the beginning, once for all loops.
    TweenSequence &SetDelay(float seconds);
    // Runs the sequence `count` times, or for ever with -1. If `goesBack` is true, every second run goes backwards.
    TweenSequence &SetLoops(int count, bool goesBack = false);
    // Eases the time of the whole sequence.
    TweenSequence &SetEase(TweenEase ease);
    // Ends the sequence when the object is destroyed.
    TweenSequence &LinkTo(SceneObject *object);
    // Names the sequence, so that KillTweens can end it.
    TweenSequence &SetId(std::string_view id);

    // Called at the end of the sequence, but not when it is killed.
    TweenSequence &OnComplete(Action callback);
    // Called however the sequence ends.
    TweenSequence &OnEnded(Action callback);

    bool IsPlaying() const { return !IsOver(); }
    // Sets everything to its final values at once. An endless sequence is only killed.
    void Complete();
    // Ends the sequence at once; what it has moved stays where it is.
    void Kill();

    bool IsOver() const override;
    bool CallWhenOver(const Action &callback) override;

private:
    TweenRun &Run();

    std::shared_ptr<TweenRun> run;
};

// Kills all sequences with this id, or all that are linked to this target or move it. A SceneObject as the target
// includes its components.
void KillTweens(std::string_view id);
void KillTweens(const Object *target);

}

using namespace Hostside;
