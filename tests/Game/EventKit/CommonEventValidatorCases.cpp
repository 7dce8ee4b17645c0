/*
 * Registers an event type under a test name and passes one popup validator case to the shared case
 * table, whose JSON refers to the event by that name.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/ValidatorCases.h"

namespace Tarrowby {
namespace {

struct AnnouncedQuest : QuestOfFacts, IComingSoon {
    static void Describe(TypeDescription<AnnouncedQuest>) {}
    FACT(bool, CanShowComingSoon)
};
DESCRIBED_TYPE(AnnouncedQuest, "Tests.AnnouncedQuest")

const ValidatorCases cases([] { ProvideEvent<AnnouncedQuest>(); },
                           {{"SequencedQuestComingSoonPopupValidator", "CanShowComingSoon", "State=1", true, "",
                             R"({"questTypeName": "Tests.AnnouncedQuest"})"}});

}
}
