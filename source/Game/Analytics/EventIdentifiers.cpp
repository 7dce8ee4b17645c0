/*
 * Publishes two sets of string constants through type descriptions: ids of analytics events and
 * names of loading steps. The classes hold no state and have no behaviour of their own. Each
 * implements a marker interface, which tells what its constants are for, and adds the constants in
 * a loop when Describe runs.
 */
#include "Engine/Analytics/StandardEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The ids under which the game reports events, beside those that all games have.
class EventIdentifiers final : public Norvex::IEventIDConstantSource {
public:
    static void Describe(TypeDescription<EventIdentifiers> type) {
        type.Interface<IEventIDConstantSource>();
        // Each string is both the name of the constant and its value, so changing one here changes
        // the id that is reported as well as the name by which it is looked up.
        for (const char *const id :
             {"GAME_ACHIEVEMENT", "TASK_START", "TASK_UPDATE", "APP_POPUP_SHOWED", "APP_POPUP_CLICKED", "ROUND_MOVES",
              "SOCIAL_ASKGIFT", "SOCIAL_INVITE", "SOCIAL_RECEIVEGIFT", "SOCIAL_SENDGIFT", "SOCIAL_SHARE",
              "SOCIAL_DEEPLINK", "SOCIAL_PROFILE_MANAGE", "SOCIAL_REMOVE_FRIEND", "GAME_STATS", "ACHIEVEMENT_UNLOCKED",
              "LOGIN_ATTEMPT", "GAME_ADS"})
            type.Constant(id, std::string(id));
    }
};
DESCRIBED_TYPE(EventIdentifiers, "Tarrowby.EventIdentifiers")

// Marks a class whose constants are names for LoadingEvent.
class ILoadingEventConstantSource {
public:
    // Makes the interface polymorphic and lets an implementation be destroyed through a pointer to
    // it. There is nothing else to implement.
    virtual ~ILoadingEventConstantSource() = default;
};
class LoadingEventTypes final : public ILoadingEventConstantSource {
public:
    static void Describe(TypeDescription<LoadingEventTypes> type) {
        type.Interface<ILoadingEventConstantSource>();
        // As above, name and value are the same. The conversion to std::string makes the constant
        // own its text instead of holding a pointer to characters.
        for (const char *const name : {"GameStart",
                                       "PlayEnabled",
                                       "GameScene",
                                       "Pets",
                                       "HitPlay",
                                       "FirstScene",
                                       "LevelStart",
                                       "MapScene",
                                       "SideContent",
                                       "SocialConnect",
                                       "MapSceneLoaded_PreLevelPopup",
                                       "SideContentLoaded_PreLevelPopup",
                                       "PreLevelPopup_RoundStart",
                                       "TBText",
                                       "TBText1",
                                       "TBText2",
                                       "TapToSkip",
                                       "ChefRuloCelebration",
                                       "ChefRuloCelebrationTap",
                                       "AdWatchPopup",
                                       "ReturnToMap",
                                       "NextLevelStart"})
            type.Constant(name, std::string(name));
    }
};
DESCRIBED_TYPE(LoadingEventTypes, "Tarrowby.LoadingEventTypes")

}
