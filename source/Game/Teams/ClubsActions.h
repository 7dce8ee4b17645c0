#pragma once

#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/UI/Utilities/ServiceAction.h"

// Base classes of the widgets on the teams screen.
namespace Tarrowby {

class ClubsConfig;

struct ClubServiceStrings {
    static std::string USER_NOT_IN_CLUB();
    // The status when the player's club user couldn't be loaded.
    static std::string OfMissingUser(const std::exception_ptr &error);
};

// The component of the teams screen that records which team the player is in, and can clear this record.
class ITeamsHub {
public:
    virtual ~ITeamsHub() = default;
    virtual void ClearAllTeamsUserData() = 0;
};

// Whenever the player's team has been loaded, tells the team widgets (ClubsBase) on this object. If he is in no team,
// they aren't told.
class ClubsUserSet final : public ServiceBase {
public:
    // Called with the text of a refusal, to show it.
    Delegate<void(const std::string &text)> ClubExceptionAction;

    // Starts to tell the widgets which team the player is in. Further calls have no effect.
    void Initialize();

    static void Describe(TypeDescription<ClubsUserSet> type);

private:
    void ProcessClubUser();
    void OnLoaded(const ClubUserWrapper &user);
    void OnFailed(const std::exception_ptr &error);

    bool isInitialized = false;
};

// A service action that is told which team the player is in.
class ClubsBase : public ServiceAction {
public:
    virtual void ClubUserSet(const ClubUserWrapper &user) = 0;
    // Sets Status() to "Loaded" if the player is in a team, otherwise to a text such as "Offline".
    void RefreshUser();

    static void Describe(TypeDescription<ClubsBase> type);

protected:
    // Adds a ClubsUserSet to the object, unless it has one.
    void OnCreated() override;

    static Tarrowby::ClubsServiceWrapper &ClubsServiceWrapper();
    static const ClubsConfig &Config();

    bool debugPrint = false;
};

// A widget that sends a request to the clubs service. If the service refuses, the status is set to its message before
// the callback runs.
class ClubsAction : public ClubsBase {
public:
    static void Describe(TypeDescription<ClubsAction> type);

protected:
    void LogException(const std::exception_ptr &exception) override;
};

// The base class of the widgets that use the chat service.
class ChatBase : public ServiceAction {
public:
    static void Describe(TypeDescription<ChatBase> type);
};

// A widget that sends a request to the chat service. If the service refuses, the status is set to its message after the
// callback has run.
class ChatAction : public ChatBase {
public:
    static void Describe(TypeDescription<ChatAction> type);

protected:
    void HandleActionException(const std::exception_ptr &exception) override;
};

}
