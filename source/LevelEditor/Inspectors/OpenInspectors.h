#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

#include <vector>

namespace Norvex {
struct DialogSettings;
}

namespace LevelEditor {

class AbstractInspectorController;
class EditedFile;

// All open inspectors, in tabs and in dialogs. Code that closes an inspector, or copies or saves files, finds out here
// which unsaved changes would be lost.
namespace OpenInspectors {

using Inspectors = std::vector<Ref<AbstractInspectorController>>;

void Add(AbstractInspectorController &inspector);
// The open inspectors within the place, or everywhere; those in dialogs come first. Inspectors that a surrounding one
// saves are left out.
Inspectors All(const Component *place = nullptr);
// The inspector that contains this one; null if there is none.
AbstractInspectorController *Around(const AbstractInspectorController &inspector);
// All inspectors that edit copies of this file, including those within others.
Inspectors Editing(const EditedFile &file);

// The inspector with unsaved changes in this file of the project. Null if there is none, or if the changes are in the
// caller's own copies.
AbstractInspectorController *Changing(const std::string &path, const EditedFile *own = nullptr);
// Returns a text such as "content/levels/057.json has unsaved changes in Tab 2".
std::string PlaceOf(const AbstractInspectorController &changing);

// Whether the inspector is busy with work that mustn't be broken off. Soak tests and the like may be broken off by
// closing their tab, so they don't count if isClosing is set.
bool IsAtWork(const AbstractInspectorController &inspector, bool isClosing);
// If the inspector is at work, tells the user so and returns true.
bool TellWork(const AbstractInspectorController &inspector, bool isClosing);

// Calls goOn once the user has decided about all changes that would be lost with these inspectors. Changes that other
// inspectors show, too, aren't lost, and stay unsaved. If the user cancels, or an inspector is still at work, calls
// stay instead, and nothing is lost.
void Leave(const Inspectors &place, Action goOn, Action stay = {}, bool isClosing = true, Inspectors decided = {});
// Asks the user whether to save the inspector's changes. If they can't be saved, stay is called, and nothing is lost.
void Ask(AbstractInspectorController &inspector, Action goOn, Action stay = {}, const Inspectors &decided = {});
// Shows a question about changes. IsAsking is true until it is answered, so that no second question is asked.
void ShowQuestion(const Norvex::DialogSettings &settings);
bool IsAsking();
// Presses a button of the open question.
bool Answer(std::string_view button);

}

}
