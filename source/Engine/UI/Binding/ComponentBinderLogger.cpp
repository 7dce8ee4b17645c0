/*
 * Keeps account, for each binder, of the components that still await Bind and those that still
 * await Unbind, and reports calls that don't match. Registering puts a component into the first
 * set, BindComponent moves it to the second, and UnbindComponent takes it out. Entries left over
 * when a component is unregistered or the binder is destroyed are reported. Reports go through a
 * replaceable logger, which writes to the console by default.
 */
#include "Engine/UI/Binding/ComponentBinderLogger.h"

#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

#include <map>
#include <set>

namespace Norvex {

namespace {

// The key tells the logger which kind of error it gets. In the text, {0} and {1} are the binder's
// type and name, and the caller supplies the rest.
struct DirtyError {
    std::string_view key;
    std::string_view text;
};
constexpr DirtyError messageError{"MessageError",
                                  "Something went wrong sending an error message for AbstractComponentBinder."};
constexpr DirtyError needlessUnbind{
    "UnbindComponents", "ComponentBinder {0} named {1} called Unbind on {2} that was never bound or already unbinded."};
constexpr DirtyError missedBind{"UnregisterComponentToBind_Bind",
                                "ComponentBinder {0} named {1} failed to call Bind on {2} before it was unregistered."};
constexpr DirtyError missedUnbind{
    "UnregisterComponentToBind_Unbind",
    "ComponentBinder {0} named {1} failed to call Unbind on {2} before it was unregistered."};
constexpr DirtyError earlyDestroy{"Destroy", "ComponentBinder {0} named {1} failed to call bind on {2} components and "
                                             "unbind on {3} components before being Destroyed!"};

struct BinderRecords {
    // The components that a binder still has to bind, and to unbind.
    struct Debts {
        // The pointers serve only as identities in these sets and are never followed.
        std::set<const IBindableComponent *> bindables;
        std::set<const IBindableComponent *> unbindables;
    };

    // By the instance ids of the binders.
    std::map<uint32_t, Debts> debts;
    ComponentBinderLogger::ErrorLogger dirtyErrorLogger = [](std::string_view key, const std::string &message) {
        ComponentBinderLogger::LogDirtyError(key, message);
    };
};
constinit ProcessWide<BinderRecords> binderRecords;

BinderRecords::Debts &DebtsOf(const AbstractComponentBinder &binder) {
    // Creates an empty record for a binder that isn't known yet. The record stays until
    // ResetStatics erases it.
    return binderRecords.Get().debts[binder.InstanceId()];
}

template <typename... Details>
void ReportDirty(const DirtyError &error, const AbstractComponentBinder &binder, const Details &...details) {
    binderRecords.Get().dirtyErrorLogger(error.key,
                                         Format(error.text, Type::OfObject(binder).Name(), binder.Name(), details...));
}

}

void ComponentBinderLogger::OnRegisterComponentToBind(const Binder &binder, const IBindableComponent &component) {
    DebtsOf(binder).bindables.insert(&component);
}

void ComponentBinderLogger::BindComponent(const Binder &binder, const IBindableComponent &component) {
    // Binding twice leaves one entry in unbindables, so the first Unbind settles it and a second
    // one is reported.
    DebtsOf(binder).bindables.erase(&component);
    DebtsOf(binder).unbindables.insert(&component);
}

void ComponentBinderLogger::UnbindComponent(const Binder &binder, const IBindableComponent &component) {
    if (DebtsOf(binder).unbindables.erase(&component) == 0)
        ReportDirty(needlessUnbind, binder, Type::OfObject(component).Name());
}

void ComponentBinderLogger::OnUnregisterComponentToBind(const Binder &binder, const IBindableComponent &component) {
    // A component that was registered again while bound is in both sets, so both messages can
    // appear for one call.
    if (DebtsOf(binder).bindables.erase(&component) > 0)
        ReportDirty(missedBind, binder, Type::OfObject(component).Name());
    if (DebtsOf(binder).unbindables.erase(&component) > 0)
        ReportDirty(missedUnbind, binder, Type::OfObject(component).Name());
}

void ComponentBinderLogger::OnOnDestroy(const Binder &binder) {
    // With three components registered and one of them bound, the message reports 2 missing binds
    // and 1 missing unbind.
    const auto &[bindables, unbindables] = DebtsOf(binder);
    if (!bindables.empty() || !unbindables.empty())
        ReportDirty(earlyDestroy, binder, bindables.size(), unbindables.size());
}

void ComponentBinderLogger::ResetStatics(const Binder &binder) { binderRecords.Get().debts.erase(binder.InstanceId()); }

void ComponentBinderLogger::SetDirtyErrorLogger(ErrorLogger logger) {
    // Replaces the logger for all binders in the process. ReportDirty calls it without a check, so
    // it must be callable.
    binderRecords.Get().dirtyErrorLogger = std::move(logger);
}

std::string ComponentBinderLogger::LogDirtyError(std::string_view key, std::string_view message) {
    // Replaces an empty message with a fixed one. That text isn't empty, so the call recurses only
    // once.
    if (message.empty())
        return LogDirtyError(messageError.key, messageError.text);
    const std::string text = "[ComponentBinderLogger] " + std::string(message);
    // Only the key of a needless Unbind gives a warning. An empty message has its key replaced
    // too, so it is written as an error whatever key came in.
    Console::Write(key == needlessUnbind.key ? ConsoleKind::Warning : ConsoleKind::Error, text);
    return text;
}

}
