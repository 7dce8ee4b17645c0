#pragma once

#include "MatchGame/Mechanics/MechanicList.h"

namespace MatchGame {

// A list that runs only while its input has a value. Clearing the value is left to its members, or to whoever set it.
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
    // Whether an input of false keeps the mechanic list from running.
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
    // Whether all colours are equally likely when the game has ended.
    bool disableColorWeights = false;
    static void Describe(TypeDescription<LevelEndLogicSettings> type);
};

// A list of mechanics that runs only once in a game, when its input is true. First it marks the game as over, then the
// mechanics run.
class LevelEndLogic final : public MechanicOf<LevelEndLogicSettings, NoState, InputBoolLogic> {
public:
    using MechanicOf::MechanicOf;

protected:
    bool ShouldApply() override;
    void DoApply() override;
};

}
