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

// The base of components that call a service, and have a text about its status.
class ServiceBase : public Component {
public:
    virtual const std::string &Status() const { return status; }
    virtual void SetStatus(std::string value) { status = std::move(value); }

    static void Describe(TypeDescription<ServiceBase> type);

protected:
    std::string status;
};

// Runs one operation of a service at a time. An error is logged and passed to the callbacks, never thrown.
class ServiceAction : public ServiceBase {
public:
    using Request = std::shared_ptr<Kelvane::CommonSdk::IFuture<void>>;

    // Raised after each successful run. ActionFailCB is raised after each failed one.
    Signal<ServiceAction> ActionCompleteCB;
    Signal<ServiceAction, const std::exception_ptr &> ActionFailCB;

    virtual bool IsRunning() const;
    virtual void ExecuteAction();
    // Forgets the running operation, so that another one can start. The callbacks are still called when the old one
    // ends.
    void ClearAction() { HandleActionComplete(); }

    static void Describe(TypeDescription<ServiceAction> type);

protected:
    // Starts the operation. Returns null if there is nothing to do.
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
