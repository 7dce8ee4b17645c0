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

void Add(AbstractInspectorController &inspector);
// Those in dialogs first. One that is saved with another around it is left to that.
std::vector<Ref<AbstractInspectorController>> All();
// The one that it lies in, if there is any.
AbstractInspectorController *Around(const AbstractInspectorController &inspector);
// The next one in this place with unsaved changes about which the user hasn't decided yet.
AbstractInspectorController *Unsaved(const Component &place,
                                     const std::vector<Ref<AbstractInspectorController>> &decided = {});
// All that edit the same copies, whoever they lie in.
std::vector<Ref<AbstractInspectorController>> Editing(const EditedFile &file);

// The one with unsaved changes in this file of the project. None where the own copies are the changed ones.
AbstractInspectorController *Changing(const std::string &path, const EditedFile *own = nullptr);
// "content/levels/057.json has unsaved changes in Tab 2".
std::string PlaceOf(const AbstractInspectorController &changing);

// It would end in its middle. A soak test may end with its tab or window.
bool IsAtWork(const AbstractInspectorController &inspector, bool isClosing);
// The user has been told if it is.
bool TellWork(const AbstractInspectorController &inspector, bool isClosing);

// Goes on at once, or when the user has decided about the changes. He may also stay, and has to where something is
// under way.
void Leave(AbstractInspectorController &inspector, Action goOn, Action stay = {});
// "Unsaved changes". What can't be saved isn't lost either.
void Ask(const AbstractInspectorController &inspector, Delegate<bool()> save, Delegate<bool()> giveUp,
         Delegate<bool()> stay);
// Shows any question about changes. Nobody is asked another one for leaving before he has answered.
void ShowQuestion(const Norvex::DialogSettings &settings);
bool IsAsking();

}

}
