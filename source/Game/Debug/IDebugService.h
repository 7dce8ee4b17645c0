#pragma once

#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/SceneObject.h"

#include <memory>
#include <string>
#include <vector>

// The game's interfaces to the developers' tools. None of these services need be bound.
namespace Tarrowby {

class BaseConfigRootWatcher;
class DebugCanvasView;
class DebugHotKey;
class DebugMenu;

// Decides whether the developers' tools may show on this device. That is decided anew with every change of the live
// configuration, so the tools can come and go while the game runs.
class IDebugService {
public:
    virtual ~IDebugService() = default;

    virtual bool Enabled() const = 0;
    // Switches the tools on or off until the configuration changes.
    virtual void SetEnabled(bool enabled) = 0;

    // --- Screens, objects and keys that are there only while the tools are enabled. Each registers once. ---

    virtual void Register(DebugCanvasView &view) = 0;
    virtual bool Unregister(DebugCanvasView &view) = 0;
    virtual void Register(SceneObject &object) = 0;
    virtual bool Unregister(SceneObject &object) = 0;
    virtual void Register(DebugHotKey &hotKey) = 0;
    virtual bool Unregister(DebugHotKey &hotKey) = 0;
    // Some may be null by now.
    virtual const std::vector<Ref<DebugHotKey>> &HotKeys() const = 0;

    // --- The tools' canvas: made when the tools are first enabled ---

    virtual void LoadMainDebugCanvas() = 0;
    virtual void SetMenu(DebugMenu *menu) = 0;
    virtual DebugMenu *Menu() const = 0;
    virtual void CloseMenu() = 0;
    // Whether one of the tools' menus is open. Screens below it must ignore keys and the mouse wheel then.
    virtual bool IsAnyMenuOpen() const = 0;

    // --- Controls on a game's screen, for testers. There are none while the tools are disabled. ---

    virtual void CreateDebugButton(Transform &parent, Action clickAction, const std::string &buttonText,
                                   Delegate<void(SceneObject *)> onCreated = {}) = 0;
    virtual void CreateDebugButton(Transform &parent, const EventList &clickEvent, const std::string &buttonText) = 0;
    virtual void CreateDebugInputText(Transform &parent, Delegate<void(const std::string &)> textEditedAction,
                                      const std::string &placeholderText) = 0;

    // --- Configuration, experiments, reset ---

    virtual const std::vector<std::shared_ptr<BaseConfigRootWatcher>> &ConfigRootWatchers() const = 0;
    // The experiments that this device is in; none before the backend has named any.
    virtual const std::vector<std::string> &ActiveTests() const = 0;
    virtual void SetActiveTests(std::vector<std::string> tests) = 0;
    // Begins the game anew: the player's whole state becomes that of a new one, and the program ends two seconds later.
    virtual void DoGsReset() = 0;
};

// Writes the state of live events to the log.
class IDebugSnapshotLogger {
public:
    virtual ~IDebugSnapshotLogger() = default;
    virtual void LogSnapshot() = 0;
};
class IDuplicateGemModelDebugLogger : public IDebugSnapshotLogger {};
class IBiscaneWalkDebugLogger : public IDebugSnapshotLogger {};

}
