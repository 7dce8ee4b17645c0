#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/Modules/ChargingModule.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/GoalCommands.h"

namespace Norvex {
class TweenView;
}

// Actions that charge a power during play, and complete when it is full. They don't notice when something else fills
// the charge, so let them race with an action that waits for that.
namespace BoardPowers {

class ViewsModule;

class ChargeAction : public PowerAction {
public:
    using PowerAction::PowerAction;
    void Activate(IActionablePower &power, const CompletionCallback &onComplete) override;
    void Dispose() override;

protected:
    bool IsLive() const;
    bool IsEndOfGame() const;

    // Charges the power and updates its views. Returns false if there was nothing to charge.
    bool Collect(int32_t amount, bool updateViews);
    // Charges the power, but not what its views show: call UpdateProgress for that when the flying piece arrives.
    bool CollectDelayProgress(int32_t amount);
    void UpdateProgress(float progress);

    // The view that flies to the power's view for each piece.
    struct Firework {
        Ref<PowerViewId> view;
        Ref<PowerViewId> destination;
        // In seconds.
        float duration = 0.1f;
    };
    // Lets the firework fly from a point in the world, or from a block's view. The progress is shown when it lands, or
    // at once if a view is missing, which is logged with the caller.
    void Fly(const Firework &firework, const Vector3 &origin, bool disableDoobers, float progress,
             Norvex::CallSite caller = std::source_location::current());
    void Fly(const Firework &firework, const MatchGame::BlockView *blockView, float progress,
             Norvex::CallSite caller = std::source_location::current());

private:
    struct FlightViews {
        Norvex::View *destination = nullptr;
        Norvex::TweenView *firework = nullptr;
    };
    FlightViews TakeViews(const Firework &firework);
    void FlyWith(const FlightViews &views, const Firework &firework, const Vector3 &origin, bool disableDoobers,
                 float progress);
    void Rest(Norvex::TweenView *firework);
    Norvex::TweenView *TakeFirework(const ViewsModule &views, const Ref<PowerViewId> &id);
    void Land(const Ref<Norvex::TweenView> &firework, float progress);

    // Fireworks that have landed and can be reused.
    std::vector<Ref<Norvex::TweenView>> idleFireworks;
    bool isDisposed = false;
};

// Charges the power with every piece that breaks and counts for a goal, whatever its kind.
class OnBlockBreakAction : public ChargeAction {
public:
    using ChargeAction::ChargeAction;

protected:
    void Start() override;
    void Stop() override;
    // Called for each block that breaks: the first function on boards that are shown, the second on boards without
    // views, the third on boards of the second puzzle engine.
    virtual void OnBlockBreakCommand(MatchGame::BreakBlock &command);
    virtual void OnBreakBlock(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
    virtual void OnPuzzleGameBlockBreak(const PuzzleGame::Block &block) {}
};

// Charges the power with the pieces that break, if its charging module accepts them. They fly to the power.
struct GoalCollectActionDefinition final : PowerActionDefinition {
    Ref<PowerViewId> fireworkViewIndex;
    Ref<PowerViewId> fireworkDestinationViewIndex;
    float fireworkDuration = 0.1f;
    // For the second puzzle engine: the trait that tells the variants of a kind apart, such as the colour.
    Ref<PuzzleGame::Trait> variantTrait;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<GoalCollectActionDefinition> type);
};
class GoalCollectAction final : public PowerActionOf<GoalCollectActionDefinition, OnBlockBreakAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void OnBlockBreakCommand(MatchGame::BreakBlock &command) override;
    void OnBreakBlock(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue) override;
    void OnPuzzleGameBlockBreak(const PuzzleGame::Block &block) override;

private:
    // Returns the new progress of the charge; nullopt if the piece doesn't count or the charge is full.
    std::optional<float> TryCollect(std::string_view name, int32_t variantIndex, int32_t amount);
    void PlayDooberVisualFlow(const Vector3Int &cubeKey, bool disableDoobers, float progress);
};

// Charges the power with every piece that a consumer block collects for a goal. On a board without views, every block
// that breaks charges it.
class OnBlockConsumeAction : public ChargeAction {
public:
    using ChargeAction::ChargeAction;

protected:
    void Start() override;
    void Stop() override;
    virtual void OnConsumeBlockCommand(MatchGame::ConsumeBlockGoal &command);
    virtual void OnBlockBreak(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
};

// Charges the power with the pieces that consumer blocks collect, if its charging module accepts them. They fly to the
// power.
struct GoalConsumeActionDefinition final : PowerActionDefinition {
    Ref<PowerViewId> fireworkViewIndex;
    Ref<PowerViewId> fireworkDestinationViewIndex;
    float fireworkDuration = 0.1f;
    // On boards without views, these blocks charge the power when they break, as long as the board has a consumer block
    // of their colour.
    std::vector<Ref<MatchGame::BlockDefinition>> blocksToDetect;
    std::vector<Ref<MatchGame::BlockDefinition>> consumerBlocks;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<GoalConsumeActionDefinition> type);
};
class GoalConsumeAction final : public PowerActionOf<GoalConsumeActionDefinition, OnBlockConsumeAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void OnConsumeBlockCommand(MatchGame::ConsumeBlockGoal &command) override;
    void OnBlockBreak(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue) override;

private:
    bool HasConsumer(int32_t variantIndex) const;
    void TryConsume(const MatchGame::BlockModel &block);
    void HandleFireworks(int32_t blockKey, float progress);
};

}
