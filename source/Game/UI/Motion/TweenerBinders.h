#pragma once

#include "Game/UI/Motion/SequencedTweener.h"

// Components that let an object fly, so that its owner needn't know how designers have made the flight.
namespace Tarrowby {

class AbstractTweenerBinder : public Component {
public:
    struct TweenData {
        std::string tweenType;
        Vector3 origin;
        Vector3 destination;
    };

    virtual void CleanUp(const std::string &tweenType) {}
    virtual void Animate(const std::optional<TweenData> &data, Action onAnimComplete) = 0;
    virtual void SkipToEnd() = 0;

    static void Describe(TypeDescription<AbstractTweenerBinder> type);
};

// Plays a SequencedTweener, whose steps have their own start and end points.
class SequencedTweenerBinder final : public AbstractTweenerBinder {
public:
    void Animate(const std::optional<TweenData> &data, Action onAnimComplete) override;
    // Skips to the last step, which is still played.
    void SkipToEnd() override { tweener->JumpToTween(int32_t(tweener->tweens.size()) - 1); }

    static void Describe(TypeDescription<SequencedTweenerBinder> type);

private:
    Ref<SequencedTweener> tweener;
};

struct DefaultTweenerType {
    static constexpr std::string_view TWEEN_NULL = "tween_null";
};

// A type of flight: its tweener, and the particles that are added to the object at the flight's start and end.
class ITweenerDef {
public:
    virtual ~ITweenerDef() = default;

    virtual std::string TweenerType() const = 0;
    virtual Norvex::PlaneTweener *PlaneTweener() const = 0;
    virtual const std::vector<Ref<Transform>> &OnStartTweenParticles() const = 0;
    virtual const std::vector<Ref<Transform>> &OnCompleteTweenParticles() const = 0;
    bool IsValid() const { return !TweenerType().empty() && TweenerType() != DefaultTweenerType::TWEEN_NULL; }
};

class TweenerDef : public ITweenerDef {
public:
    Ref<Norvex::PlaneTweener> planeTweener;
    std::vector<Ref<Transform>> onStartTweenParticles;
    std::vector<Ref<Transform>> onCompleteTweenParticles;

    std::string TweenerType() const override { return std::string(DefaultTweenerType::TWEEN_NULL); }
    Norvex::PlaneTweener *PlaneTweener() const override { return planeTweener.Get(); }
    const std::vector<Ref<Transform>> &OnStartTweenParticles() const override { return onStartTweenParticles; }
    const std::vector<Ref<Transform>> &OnCompleteTweenParticles() const override { return onCompleteTweenParticles; }

    static void Describe(TypeDescription<TweenerDef> type);
};

// Lets an object fly in one of several ways, which the tweenType in the TweenData chooses.
class AbstractSequencedPlaneTweenerBinder : public AbstractTweenerBinder {
public:
    // Plays the flight that the data's tweenType chooses. For an unknown type, onAnimComplete is never called.
    void Animate(const std::optional<TweenData> &data, Action onAnimComplete) override;
    void SkipToEnd() override;
    // Returns the last definition of the type, or an empty one.
    std::shared_ptr<ITweenerDef> GetTweenerDef(const std::string &type) const;
    void PlayParticles(const std::vector<Ref<Transform>> &transforms);
    // The duration of the flight that began last, in seconds.
    float CurrentTweenerDuration() const { return currentTweenerDuration; }

protected:
    void OnCreated() override { ProcessTweenerDefList(); }
    // Fills tweenerDefList.
    virtual void ProcessTweenerDefList() {}

    std::vector<std::shared_ptr<ITweenerDef>> tweenerDefList;

private:
    std::string currentTweener;
    float currentTweenerDuration = 0;
};

}
