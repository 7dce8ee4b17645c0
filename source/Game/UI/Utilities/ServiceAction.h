#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

#include <exception>
#include <memory>

namespace Kelvane::CommonSdk {
template <typename T>
class IFuture;
}

namespace Tarrowby {

// A part of a screen that talks to a service, and has a line about how that went.
class ServiceBase : public Component {
public:
    virtual const std::string &Status() const { return status; }
    virtual void SetStatus(std::string value) { status = std::move(value); }

    static void Describe(TypeDescription<ServiceBase> type);

protected:
    std::string status;
};

// Runs one operation of a service at a time. A failure is logged and handed to the callbacks, and never thrown.
class ServiceAction : public ServiceBase {
public:
    using Request = std::shared_ptr<Kelvane::CommonSdk::IFuture<void>>;

    // After each run, that has come off or that has not.
    Signal<ServiceAction> ActionCompleteCB;
    Signal<ServiceAction, const std::exception_ptr &> ActionFailCB;

    virtual bool IsRunning() const;
    virtual void ExecuteAction();
    // Forgets the operation. Its end is still told.
    void ClearAction() { HandleActionComplete(); }

    static void Describe(TypeDescription<ServiceAction> type);

protected:
    // None where there is nothing to do.
    virtual Request Run() = 0;

    virtual void HandleActionException(const std::exception_ptr &exception);
    virtual void LogException(const std::exception_ptr &exception);
    virtual void HandleActionSuccess();
    virtual void HandleActionComplete() { request = nullptr; }
    virtual void ExecuteSuccessCompleteActions() { ActionCompleteCB.Raise(); }
    virtual void ExecuteFailCompleteActions(const std::exception_ptr &exception) { ActionFailCB.Raise(exception); }

    Request request;
};

}
