#pragma once

#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/UI/Utilities/ServiceAction.h"

// What the widgets of the teams screen stand on.
namespace Tarrowby {

class ClubsConfig;

struct ClubServiceStrings {
    static std::string USER_NOT_IN_CLUB();
    // What is said of a player whose club user did not come.
    static std::string OfMissingUser(const std::exception_ptr &error);
};

// The component of the teams screen that keeps the player's record of their team.
class ITeamsHub {
public:
    virtual ~ITeamsHub() = default;
    virtual void ClearAllTeamsUserData() = 0;
};

// Hands the player's club user to every ClubsBase beside it, whenever that is loaded and has a team.
class ClubsUserSet final : public ServiceBase {
public:
    // With the text of a refusal, to be shown.
    Delegate<void(const std::string &text)> ClubExceptionAction;

    // Begins with that. Only the first call counts.
    void Initialize();

    static void Describe(TypeDescription<ClubsUserSet> type);

private:
    void ProcessClubUser();
    void OnLoaded(const ClubUserWrapper &user);
    void OnFailed(const std::exception_ptr &error);

    bool isInitialized = false;
};

// A widget that works with the player's team.
class ClubsBase : public ServiceAction {
public:
    virtual void ClubUserSet(const ClubUserWrapper &user) = 0;
    // Has the status say whether the player is in a team.
    void RefreshUser();

    static void Describe(TypeDescription<ClubsBase> type);

protected:
    // Adds a ClubsUserSet where there is none.
    void OnCreated() override;

    static Tarrowby::ClubsServiceWrapper &ClubsServiceWrapper();
    static const ClubsConfig &Config();

    bool debugPrint = false;
};

// After a refusal its status has the service's own words, by the time that the callback runs.
class ClubsAction : public ClubsBase {
public:
    static void Describe(TypeDescription<ClubsAction> type);

protected:
    void LogException(const std::exception_ptr &exception) override;
};

// A widget of the chat.
class ChatBase : public ServiceAction {
public:
    static void Describe(TypeDescription<ChatBase> type);
};

// Its status gets the service's own words last of all.
class ChatAction : public ChatBase {
public:
    static void Describe(TypeDescription<ChatAction> type);

protected:
    void HandleActionException(const std::exception_ptr &exception) override;
};

}
