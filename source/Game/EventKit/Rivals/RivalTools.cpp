/*
 * Keeps a debug page in step with a quest. The page redraws when it opens, and after that a
 * finished state check or a change or removal reported by the quest manager redraws it, but only
 * while its root is active in the hierarchy.
 */
#include "Game/EventKit/Rivals/RivalTools.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/Services.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/quest/DefaultQuestManager.h"

namespace Tarrowby {

using namespace Norvex;
using gs::quest::QuestEventArgs;

void FollowQuest(const DebugForm &page, const std::function<const IEventModel *()> &quest, const Action &redraw) {
    SceneObject *const root = page.Root();
    const Action redrawIfShown = [root, redraw] {
        if (root->IsActiveInHierarchy())
            redraw();
    };
    page.On<DebugMenuOpen>(redraw);
    page.On<QuestStateControllerCheckComplete>(redrawIfShown);

    const auto client = Services::Client();
    // The two quest events belong to the default manager. Without a client, or with another
    // manager, the page still has the handlers added above.
    auto *const quests = client ? dynamic_cast<gs::quest::DefaultQuestManager *>(&client->QuestManager()) : nullptr;
    if (!quests)
        return;
    const auto onChanged = [quest, redrawIfShown](const std::string &id) {
        // Asked anew at each change, so the page may switch to another quest without subscribing
        // again.
        const IEventModel *const shown = quest();
        if (!shown || shown->Id() == id)
            redrawIfShown();
    };
    quests->OnQuestStateChanged.Add({root, [onChanged](const QuestEventArgs &change) { onChanged(change.Id); }});
    quests->QuestRemoved.Add({root, [onChanged](const QuestEventArgs &change) {
                                  onChanged(Lenient<std::string>(change.QuestObj, "id").value_or(""));
                              }});
}

}
