#pragma once

#include "Engine/Native/IConsentPlugin.h"

namespace Norvex {

// Asks for the player's consent to tracking where his location requires that, and tells advert mediation and analytics
// of the answer. Where the program has no native side, nothing happens.
class KvUsercentrics {
public:
    // With dontTrack everything is denied without asking. Where the native side cannot start, consent counts as given.
    static void InitAndShowFirstPrompt(const std::string &imageUrl, bool dontTrack);
    // The first prompt covers the game, or is soon to do so. If it isn't there in time, it comes at the next start.
    static bool IsAsking();
    // Lets him change his mind. Only in a consent region, which is not known before the first prompt.
    static void ShowSettings();
    static bool IsInCmpRegion();

    static void SetAllConsents(bool consent);
    // One refusal refuses all.
    static void ApplyCmpConsents(const std::vector<ServiceConsent> &consents);
    static void SendAnalytics();
    static BannerSettings GetBannerSettings();

    // --- For testers ---
    static void ForceCmpRegion();

private:
    static void OnReady(const ConsentReadyStatus &status, bool dontTrack);
    static void OnDismissed(const std::vector<ServiceConsent> &consents);
};

}
