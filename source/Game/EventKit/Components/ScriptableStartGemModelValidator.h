#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

// An event of the live-event servers that is about to start.
struct StartGemModelContext {
    IGemModel *GemModel = nullptr;
    // What the validators of some events ask for; mostly none.
    Dictionary Data = nullptr;
};

// A component of such an event that says whether it may start by itself. Without one it does not. Events with rules of
// their own derive from it.
class ScriptableStartGemModelValidator : public Norvex::DataAssetValidator<StartGemModelContext> {
public:
    bool IsDataValid(const StartGemModelContext &context) override { return context.GemModel && autoStart; }

    static void Describe(TypeDescription<ScriptableStartGemModelValidator> type);

private:
    bool autoStart = true;
};

}
