/*
 * Runs a flow so that an exception from Begin is logged and counts as its end.
 */
#include "Engine/UI/Screens/UIFlow.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"

namespace Norvex {

void IUIFlow::BeginOrSkip(const Action &onComplete) {
    // Shared by all copies of goOn, so a flow that calls back and then throws doesn't run
    // onComplete twice.
    const auto isOver = std::make_shared<bool>(false);
    const Action goOn = [isOver, onComplete] {
        if (!std::exchange(*isOver, true))
            onComplete();
    };
    try {
        Begin(goOn);
    } catch (...) {
        CaughtExceptionLogger::Error<AbstractUIFlow>();
        goOn();
    }
}

void AbstractUIFlow::Describe(TypeDescription<AbstractUIFlow> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(AbstractUIFlow, "Norvex.AbstractUIFlow")

}
