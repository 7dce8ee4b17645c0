/*
 * Adds two tour steps for quests through one constant vocabulary, whose entries pair a phrase with
 * a function that calls the client's quest manager. If the manager turns an activation down, the
 * step ends in a TourFailure.
 */
#include "Application/Tours/TourVocabulary.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

namespace {

gs::quest::QuestManager &ClientQuests() { return Norvex::Services::Client()->QuestManager(); }

void ActivateQuest(Tour &, const TourArguments &with) {
    if (!ClientQuests().ActivateQuest(with.Text(0)))
        throw TourFailure("The quest is not available");
}

const TourVocabulary
    questWords("Quests", {{"check the quests", "as the owner of the quests does",
                           [](Tour &, const TourArguments &) { ClientQuests().RunChecks(); }},
                          {"activate the quest NAME", "its record is in the state, under quests.NAME", ActivateQuest}});

}

}
