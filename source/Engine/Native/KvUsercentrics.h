#pragma once

#include "Engine/Native/IConsentPlugin.h"

namespace Norvex {

// Asks for the player's consent to tracking if his location requires that, and passes the answer to advert mediation
// and analytics. Does nothing if the program has no native side.
class KvUsercentrics {
public:
    // With dontTrack everything is denied without asking. If the native side cannot start, consent counts as given.
    static void InitAndShowFirstPrompt(const std::string &imageUrl, bool dontTrack);
    // Whether the first prompt covers the game, or will soon. A prompt that isn't ready in time is shown at the next
    // start.
    static bool IsAsking();
    // Lets the player change his answer. Does nothing in regions that don't require consent, or before the region is
    // known.
    static void ShowSettings();
    static bool IsInCmpRegion();

    static void SetAllConsents(bool consent);
    // Sets one consent for all services: true only if every service was granted.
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
