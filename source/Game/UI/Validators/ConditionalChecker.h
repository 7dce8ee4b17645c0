#pragma once

#include "Engine/Utilities/DataId.h"

namespace Tarrowby {

class IConditionalChecker {
public:
    virtual ~IConditionalChecker() = default;
    virtual bool CheckConditions() = 0;
};

// The base of designers' conditions that hold something until they are disposed of.
class ConditionalChecker : public Norvex::DataId, public IConditionalChecker {
public:
    virtual void Dispose() = 0;

    static void Describe(TypeDescription<ConditionalChecker> type);
};

// One that also acts on its answer.
class ConditionalEvaluator : public ConditionalChecker {
public:
    void EvaluateConditions() { CheckConditions() ? OnTrue() : OnFalse(); }

    static void Describe(TypeDescription<ConditionalEvaluator> type);

protected:
    virtual void OnTrue() = 0;
    virtual void OnFalse() = 0;
};

}
