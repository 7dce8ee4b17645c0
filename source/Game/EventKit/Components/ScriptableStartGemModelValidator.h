#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

// An event of the live-event servers that is about to start.
struct StartGemModelContext {
    IGemModel *GemModel = nullptr;
    // Extra data for the validators of some events; mostly null.
    Dictionary Data = nullptr;
};

// A component of a user event that says whether the event may start by itself. Events without this component may not.
// Events with other rules need a subclass.
class ScriptableStartGemModelValidator : public Norvex::DataAssetValidator<StartGemModelContext> {
public:
    bool IsDataValid(const StartGemModelContext &context) override { return context.GemModel && autoStart; }

    static void Describe(TypeDescription<ScriptableStartGemModelValidator> type);

private:
    bool autoStart = true;
};

}
