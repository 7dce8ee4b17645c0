#pragma once

#include "Engine/Utilities/DataId.h"

namespace Tarrowby {

class IConditionalChecker {
public:
    virtual ~IConditionalChecker() = default;
    virtual bool CheckConditions() = 0;
};

// The base of conditions that designers set up. They may hold resources until Dispose is called.
class ConditionalChecker : public Norvex::DataId, public IConditionalChecker {
public:
    virtual void Dispose() = 0;

    static void Describe(TypeDescription<ConditionalChecker> type);
};

// A condition that also reacts to its result.
class ConditionalEvaluator : public ConditionalChecker {
public:
    void EvaluateConditions() { CheckConditions() ? OnTrue() : OnFalse(); }

    static void Describe(TypeDescription<ConditionalEvaluator> type);

protected:
    virtual void OnTrue() = 0;
    virtual void OnFalse() = 0;
};

}
