#pragma once

#include <cstdint>
#include <string>

namespace Norvex {

// How this start of the app differs from the one before.
enum class SessionType : int32_t { Normal, Install, Update };

// The starts of the app on this device, and when the player was last asked to rate it or to connect a social network.
// Dates are Unix seconds.
class ISessions {
public:
    virtual ~ISessions() = default;

    virtual bool FirstSession() = 0;
    // Whether the player has rated the app's current version.
    virtual bool HasRated() const = 0;
    virtual std::string LastAppVersion() const = 0;
    virtual void SetLastAppVersion(const std::string &version) = 0;
    virtual std::string LastRatedVersion() const = 0;
    virtual void SetLastRatedVersion(const std::string &version) = 0;
    virtual int64_t LastRateRequestDate() const = 0;
    virtual void SetLastRateRequestDate(int64_t date) = 0;
    virtual int64_t LastSocialConnectRequestDate() const = 0;
    virtual void SetLastSocialConnectRequestDate(int64_t date) = 0;
    virtual int64_t LastRateRequestSession() const = 0;
    virtual void SetLastRateRequestSession(int64_t session) = 0;
    virtual int32_t SessionCount() = 0;
    virtual int64_t InstallDate() = 0;
    virtual Norvex::SessionType SessionType() const = 0;
};

// Remembers which tutorials the player has completed.
class ITutorials {
public:
    virtual ~ITutorials() = default;

    virtual bool HasCompleted(const std::string &tutorialName) const = 0;
    virtual void MarkCompleted(const std::string &tutorialName) = 0;
    virtual void ResetCompletion(const std::string &tutorialName) = 0;
    virtual void Reset() = 0;
};

// The player's data that the engine library needs.
class IUserStateService {
public:
    virtual ~IUserStateService() = default;

    // When the player first paid, in Unix seconds; 0 before that.
    virtual int64_t HasPaid() const = 0;
    virtual void SetHasPaid(int64_t date) = 0;
    virtual bool HasConnectedFacebook() const = 0;
    virtual void SetHasConnectedFacebook(bool hasConnected) = 0;
    virtual std::string PreferredLocale() const = 0;
    virtual void SetPreferredLocale(const std::string &locale) = 0;
    virtual ISessions &Sessions() = 0;
    virtual ITutorials &Tutorials() = 0;
    // Called when the client's state has been replaced.
    virtual void Reinitialize() = 0;
};

}
