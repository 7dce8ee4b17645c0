#pragma once

#include "MatchGame/Mechanics/MechanicList.h"

namespace MatchGame {

// A list that runs only while its input has a value. It leaves the value to its members, or to whoever set it.
template <typename T>
class InputLogic : public MechanicList, public IInputHandler<T> {
public:
    using MechanicList::MechanicList;

protected:
    bool ShouldApply() override { return this->InputValue() != nullptr; }
};

using InputIntLogic = InputLogic<int32_t>;
using InputDualVector2Logic = InputLogic<DualVector2>;
using InputDualVector3Logic = InputLogic<DualVector3>;
using InputVector2IntLogic = InputLogic<Vector2Int>;
using InputVector3IntLogic = InputLogic<Vector3Int>;

struct InputBoolLogicSettings : MechanicListSettings {
    // Else a false will do as well.
    bool mustBeTrue = false;
    static void Describe(TypeDescription<InputBoolLogicSettings> type);
};

class InputBoolLogic : public MechanicOf<InputBoolLogicSettings, NoState, InputLogic<bool>> {
public:
    using MechanicOf::MechanicOf;

protected:
    bool ShouldApply() override { return InputValue() && (*InputValue() || !settings.mustBeTrue); }
};

struct LevelEndLogicSettings : InputBoolLogicSettings {
    // All colours are equally likely from then on.
    bool disableColorWeights = false;
    static void Describe(TypeDescription<LevelEndLogicSettings> type);
};

// Ends the game, and plays what comes after it: once.
class LevelEndLogic final : public MechanicOf<LevelEndLogicSettings, NoState, InputBoolLogic> {
public:
    using MechanicOf::MechanicOf;

protected:
    bool ShouldApply() override;
    void DoApply() override;
};

}
