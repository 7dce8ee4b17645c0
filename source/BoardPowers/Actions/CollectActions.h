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

// Actions that charge a power while the player plays, until it is full. A charge that others fill meanwhile doesn't end
// them: let them race with whatever does that.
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

    // Charges it, and shows that. False when there was nothing to charge.
    bool Collect(int32_t amount, bool updateViews);
    // Charges it, and leaves it to the flight of the piece to show that.
    bool CollectDelayProgress(int32_t amount);
    void UpdateProgress(float progress);

    // What flies to the power's view with each piece.
    struct Firework {
        Ref<PowerViewId> view;
        Ref<PowerViewId> destination;
        // In seconds.
        float duration = 0.1f;
    };
    // When it lands, the progress is shown; at once where a view is missing, which is logged for the caller. The
    // block's view comes in where it is the origin, else that is a place in the world.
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

    // They have landed and can fly again.
    std::vector<Ref<Norvex::TweenView>> idleFireworks;
    bool isDisposed = false;
};

// By each piece that breaks and counts for a goal, whatever kind it is.
class OnBlockBreakAction : public ChargeAction {
public:
    using ChargeAction::ChargeAction;

protected:
    void Start() override;
    void Stop() override;
    // A break that is shown, one on a board without views, and one of the second engine.
    virtual void OnBlockBreakCommand(MatchGame::BreakBlock &command);
    virtual void OnBreakBlock(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
    virtual void OnPuzzleGameBlockBreak(const PuzzleGame::Block &block) {}
};

// Only by the pieces that the power detects, which fly to it.
struct GoalCollectActionDefinition final : PowerActionDefinition {
    Ref<PowerViewId> fireworkViewIndex;
    Ref<PowerViewId> fireworkDestinationViewIndex;
    float fireworkDuration = 0.1f;
    // On boards that play on: what tells the variants of a kind apart there, such as the colour.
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
    // The charge after it; none where such a piece doesn't count.
    std::optional<float> TryCollect(std::string_view name, int32_t variantIndex, int32_t amount);
    void PlayDooberVisualFlow(const Vector3Int &cubeKey, bool disableDoobers, float progress);
};

// By each piece that a goal on the board takes in. On a board without views any break counts.
class OnBlockConsumeAction : public ChargeAction {
public:
    using ChargeAction::ChargeAction;

protected:
    void Start() override;
    void Stop() override;
    virtual void OnConsumeBlockCommand(MatchGame::ConsumeBlockGoal &command);
    virtual void OnBlockBreak(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
};

// Only by those that the power detects, which fly to it.
struct GoalConsumeActionDefinition final : PowerActionDefinition {
    Ref<PowerViewId> fireworkViewIndex;
    Ref<PowerViewId> fireworkDestinationViewIndex;
    float fireworkDuration = 0.1f;
    // On a board without views: what is taken in when it breaks, while one of these with its colour is there.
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
