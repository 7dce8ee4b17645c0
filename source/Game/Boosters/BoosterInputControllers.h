#pragma once

#include "Game/Boosters/InLevelBoosters.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Levels/TutorialInputLock.h"
#include "MatchGame/Presentation/Input/Gestures.h"
#include "MatchGame/Presentation/Input/InputController.h"

namespace Norvex {
class SoundDefinition;
}

// How the player aims a booster at the board. A BoosterInputEnableEvent arms it: its controller takes the taps on the
// board, until one finds a target or a BoosterUseCanceledEvent comes. The handlers of BoosterUseStartEvent take the
// price.
namespace Tarrowby {

class BaseBoosterInputController : public MatchGame::AbstractInputController {
public:
    static void Describe(TypeDescription<BaseBoosterInputController> type);

protected:
    BaseBoosterInputController(std::string_view boosterId, int32_t activeInputState)
        : boosterId(boosterId), activeInputState(activeInputState) {}

    void PostInit() override;
    virtual void OnLevelLoadComplete();
    virtual void OnLevelUnloadComplete();
    // Called when the booster was put away.
    virtual void Cancel() {}
    virtual void OnDetected(const Vector2Int &cell) = 0;

    // Whether the booster is armed and the game isn't paused.
    bool IsReady() const;
    // Blocks all other input until the booster's turn is over.
    void StartUse();
    // Sets the input to the target, and plays the turn.
    template <typename T>
    void Resolve(MatchGame::InputOf<T> &input, const T &target);

private:
    bool GestureIsValid(MatchGame::TileView &tile) const;
    void OnBoosterInputEnable(BoosterInputEnableEvent &event);
    void OnBoosterCancelled(BoosterUseCanceledEvent &event);
    void OnResolveComplete(bool didChange);

    const std::string boosterId;
    // The input state while the booster is armed.
    const int32_t activeInputState;
    std::unique_ptr<MatchGame::TileTap> handler;
    TutorialInputLock tutorialLock;
};

// The boosters with a single cell as their target.
class BaseSingleTapController : public BaseBoosterInputController {
public:
    static void Describe(TypeDescription<BaseSingleTapController> type);

protected:
    BaseSingleTapController(std::string_view boosterId, int32_t activeInputState, const Type &inputType)
        : BaseBoosterInputController(boosterId, activeInputState), inputType(inputType) {}

    void OnDetected(const Vector2Int &cell) override;

private:
    const Type &inputType;
};

class PastryBagController final : public BaseSingleTapController {
public:
    PastryBagController();
    static void Describe(TypeDescription<PastryBagController> type);
};
class WoodenSpoonController final : public BaseSingleTapController {
public:
    WoodenSpoonController();
    static void Describe(TypeDescription<WoodenSpoonController> type);
};
class RollingPinController final : public BaseSingleTapController {
public:
    RollingPinController();
    static void Describe(TypeDescription<RollingPinController> type);
};

// Swaps two cells: the first tap marks one, the second chooses the other. Tapping the marked cell again takes the mark
// away.
class OvenMittController final : public BaseBoosterInputController {
public:
    OvenMittController();
    static void Describe(TypeDescription<OvenMittController> type);

protected:
    void OnLevelLoadComplete() override;
    void OnLevelUnloadComplete() override;
    void Cancel() override;
    void OnDetected(const Vector2Int &cell) override;

private:
    void SelectFirst(const Vector2Int &cell);
    void SwapWith(const Vector2Int &cell, OvenMittInput &input);
    void PlayTapSound() const;

    Ref<Norvex::View> ovenMittSelectViewTemplate;
    Ref<Norvex::SoundDefinition> tapSoundDefinition;

    Ref<Norvex::View> ovenMittSelectView;
    std::optional<Vector2Int> firstTile;
};

// Has the board rest while a power takes the player's input for itself.
class PowerInputController final : public MatchGame::AbstractInputController {
public:
    static void Describe(TypeDescription<PowerInputController> type);

protected:
    void PostInit() override;

private:
    void OnPowerChangeInput(PowerChangeInputEvent &event);
};

}
