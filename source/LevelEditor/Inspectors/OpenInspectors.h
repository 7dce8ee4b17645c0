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

// The inspectors that are open, in tabs and in dialogs. Whoever closes one, or copies and saves files, learns here what
// would be lost.
namespace OpenInspectors {

using Inspectors = std::vector<Ref<AbstractInspectorController>>;

void Add(AbstractInspectorController &inspector);
// In this place, or everywhere; those in dialogs first. One that is saved with another around it is left to that.
Inspectors All(const Component *place = nullptr);
// The one that it lies in, if there is any.
AbstractInspectorController *Around(const AbstractInspectorController &inspector);
// All that edit the same copies, whoever they lie in.
Inspectors Editing(const EditedFile &file);

// The one with unsaved changes in this file of the project. None where the own copies are the changed ones.
AbstractInspectorController *Changing(const std::string &path, const EditedFile *own = nullptr);
// "content/levels/057.json has unsaved changes in Tab 2".
std::string PlaceOf(const AbstractInspectorController &changing);

// It would end in its middle. A soak test may end with its tab or window.
bool IsAtWork(const AbstractInspectorController &inspector, bool isClosing);
// The user has been told if it is.
bool TellWork(const AbstractInspectorController &inspector, bool isClosing);

// Goes on once the user has decided about all unsaved changes that would be lost: what is also shown outside the place
// stays there, still to be saved. Whoever stays keeps all that he hasn't saved, and he has to where something is under
// way.
void Leave(const Inspectors &place, Action goOn, Action stay = {}, bool isClosing = true, Inspectors decided = {});
// "Unsaved changes", of one. What can't be saved isn't lost either.
void Ask(AbstractInspectorController &inspector, Action goOn, Action stay = {}, const Inspectors &decided = {});
// Shows any question about changes. Nobody is asked another one for leaving before he has answered.
void ShowQuestion(const Norvex::DialogSettings &settings);
bool IsAsking();
// Presses a button of the open question.
bool Answer(std::string_view button);

}

}
