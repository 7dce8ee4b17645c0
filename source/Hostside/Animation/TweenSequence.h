#pragma once

#include "Hostside/Animation/TweenStep.h"
#include "Hostside/Frames/Routine.h"

#include <memory>
#include <string_view>

namespace Hostside {

class TweenRun;

// Movements in their order, made by code. It runs by itself from the frame in which it is made:
//
//     TweenSequence reward;
//     reward.Append(TweenStep::Move(icon, chest, 1).SetEase(EaseKind::InBack))
//         .Join(TweenStep::Scale(icon, Vector3::Zero, 1))
//         .AppendInterval(0.3f)
//         .AppendCallback(Delegate(this, &RewardView::OnCollected));
//     co_await reward;
//
// What has lost its object does nothing any more, and a sequence that has nothing left to move ends. The object here is
// a handle: copies mean the same run. Adding to one that is over begins a new run.
class TweenSequence final : public IWaitable {
public:
    // After everything so far.
    TweenSequence &Append(const TweenStep &step);
    // Together with what was appended last.
    TweenSequence &Join(const TweenStep &step);
    TweenSequence &Insert(float seconds, const TweenStep &step);
    TweenSequence &AppendInterval(float seconds);
    TweenSequence &AppendCallback(Action callback);
    TweenSequence &InsertCallback(float seconds, Action callback);

    // Before the beginning, once for all loops.
    TweenSequence &SetDelay(float seconds);
    // So many times, or for ever with -1; back and forth if it goes back.
    TweenSequence &SetLoops(int count, bool goesBack = false);
    // Bends the time of the whole.
    TweenSequence &SetEase(TweenEase ease);
    // Ends it with the object.
    TweenSequence &LinkTo(SceneObject *object);
    // For ending it by name.
    TweenSequence &SetId(std::string_view id);

    // At its end, but not when it is killed.
    TweenSequence &OnComplete(Action callback);
    // However it ends.
    TweenSequence &OnEnded(Action callback);

    bool IsPlaying() const { return !IsOver(); }
    // Everything at its end, now. Endless loops are only killed.
    void Complete();
    // Where it stands.
    void Kill();

    bool IsOver() const override;
    bool CallWhenOver(const Action &callback) override;

private:
    TweenRun &Run();

    std::shared_ptr<TweenRun> run;
};

// Those with the id, and those that move the component, or any component of the object, or are linked to it.
void KillTweens(std::string_view id);
void KillTweens(const Object *target);

}

using namespace Hostside;
