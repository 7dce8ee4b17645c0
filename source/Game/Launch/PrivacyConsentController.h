#pragma once

namespace Tarrowby {

// Has the phone ask for the player's consent to tracking, where that is still open.
struct PrivacyConsentController {
    static void Execute() { InitCmp(false); }
    static void InitCmp(bool dontTrack);
};

}
