#pragma once

#include "Game/UI/Utilities/ServiceAction.h"

namespace Tarrowby {

class GemServiceWrapper;

// The base of components that use the live-event client.
class GemBase : public ServiceAction {
public:
    static void Describe(TypeDescription<GemBase> type);

protected:
    static Tarrowby::GemServiceWrapper &GemServiceWrapper();
};

// The base of components that run operations of the live-event client. After a failure, Status() tells why.
class GemAction : public GemBase {
public:
    static void Describe(TypeDescription<GemAction> type);

protected:
    void HandleActionException(const std::exception_ptr &exception) override;
};

}
