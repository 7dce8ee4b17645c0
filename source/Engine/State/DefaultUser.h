#pragma once

#include "Engine/State/IUserStateService.h"
#include "Engine/State/PersistableStateHandler.h"

namespace gs {
class Client;
}

namespace Norvex {

// The starts of the app on this device. A start is counted when the number of starts, or the install date, is first
// asked for.
class DefaultSessions : public PersistableStateHandler, public ISessions {
public:
    static void Describe(TypeDescription<DefaultSessions> type);

    void Setup(const Dictionary &parentState) override;

    bool FirstSession() override { return SessionCount() == 1; }
    bool HasRated() const override;
    std::string LastAppVersion() const override;
    void SetLastAppVersion(const std::string &version) override;
    std::string LastRatedVersion() const override;
    void SetLastRatedVersion(const std::string &version) override;
    int64_t LastRateRequestDate() const override;
    void SetLastRateRequestDate(int64_t date) override;
    int64_t LastSocialConnectRequestDate() const override;
    void SetLastSocialConnectRequestDate(int64_t date) override;
    int64_t LastRateRequestSession() const override;
    void SetLastRateRequestSession(int64_t session) override;
    int32_t SessionCount() override;
    int64_t InstallDate() override;
    Norvex::SessionType SessionType() const override { return sessionType; }

protected:
    virtual void ProcessSession();

private:
    Norvex::SessionType sessionType = Norvex::SessionType::Normal;
    bool hasUpdatedSession = false;
};

class DefaultTutorials : public PersistableStateHandler, public ITutorials {
public:
    static void Describe(TypeDescription<DefaultTutorials> type);

    bool HasCompleted(const std::string &tutorialName) const override { return GetValue<bool>(tutorialName, false); }
    void MarkCompleted(const std::string &tutorialName) override { SetValue(tutorialName, true); }
    void ResetCompletion(const std::string &tutorialName) override { SetValue(tutorialName, false); }
    void Reset() override;
};

// The player's data, for games without a class of their own for it. Sessions and tutorials are stored on this device
// only, all else in the client's state. The client is told of changes once in a frame.
class DefaultUser : public StateHandler, public IUserStateService, public ILateUpdateReceiver {
public:
    DefaultUser() : DefaultUser(Type::Of<DefaultSessions>(), Type::Of<DefaultTutorials>()) {}
    static void Describe(TypeDescription<DefaultUser> type);

    int64_t HasPaid() const override;
    // Only the first date is stored.
    void SetHasPaid(int64_t date) override;
    bool HasConnectedFacebook() const override;
    void SetHasConnectedFacebook(bool hasConnected) override;
    std::string PreferredLocale() const override;
    void SetPreferredLocale(const std::string &locale) override;
    ISessions &Sessions() override { return *sessions; }
    ITutorials &Tutorials() override { return *tutorials; }

    using StateHandler::Reinitialize;
    void Reinitialize() override;
    void SetValue(std::string_view valueKey, Value value) override;
    void OnLateUpdate() override;

protected:
    // For subclasses with components of their own: state handlers that implement ISessions and ITutorials.
    DefaultUser(const Type &sessionsType, const Type &tutorialsType);

private:
    template <typename Component>
    std::shared_ptr<Component> CreateComponent(const Type &type);

    std::shared_ptr<ISessions> sessions;
    std::shared_ptr<ITutorials> tutorials;
};

}
