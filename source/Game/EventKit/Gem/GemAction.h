#pragma once

#include "Game/UI/Utilities/ServiceAction.h"

namespace Tarrowby {

class GemServiceWrapper;

// A part of a screen that works with the live-event client.
class GemBase : public ServiceAction {
public:
    static void Describe(TypeDescription<GemBase> type);

protected:
    static Tarrowby::GemServiceWrapper &GemServiceWrapper();
};

// After a failure its status is set last of all.
class GemAction : public GemBase {
public:
    static void Describe(TypeDescription<GemAction> type);

protected:
    void HandleActionException(const std::exception_ptr &exception) override;
};

}
