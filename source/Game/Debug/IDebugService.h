#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <string>

// What the developers' tools want to be told. None of it need be bound.
namespace Tarrowby {

class DebugCanvasView;

class IDebugService {
public:
    virtual ~IDebugService() = default;
    virtual bool Enabled() const = 0;
    virtual void LoadMainDebugCanvas() = 0;
    virtual void Register(DebugCanvasView &view) = 0;
    // Controls on a game's screen, for testers. While it is not enabled there are none.
    virtual void CreateDebugButton(Transform &parent, Action clickAction, const std::string &buttonText,
                                   Delegate<void(SceneObject *)> onCreated = {}) = 0;
    virtual void CreateDebugInputText(Transform &parent, Delegate<void(const std::string &)> textEditedAction,
                                      const std::string &placeholderText) = 0;
};

// Write the state of live events to the log.
class IDebugSnapshotLogger {
public:
    virtual ~IDebugSnapshotLogger() = default;
    virtual void LogSnapshot() = 0;
};
class IDuplicateGemModelDebugLogger : public IDebugSnapshotLogger {};
class IBiscaneWalkDebugLogger : public IDebugSnapshotLogger {};

class ICrashReporter {
public:
    virtual ~ICrashReporter() = default;
    // Goes with the report of the next crash.
    virtual void SetCustomKey(std::string_view key, const std::string &value) = 0;
};

}
