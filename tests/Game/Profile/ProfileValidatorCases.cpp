/*
 * Describes to the shared validator cases when the profile welcome popup is valid, with a fake
 * profile bound in place of the real one.
 */
#include "Game/ValidatorCases.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Game/Profile/IPlayerProfile.h"
#include "Game/Profile/PlayerProfileConfig.h"

namespace Tarrowby {
namespace {

struct FakeProfile : IUserIcon {
    FACT(bool, HasEditedProfile)
    FACT(bool, HasSeenFTUE)
    FACT(int64_t, WelcomeLastSeenTimestamp)
};

constexpr std::string_view welcome = "PlayerProfileWelcomeMapIdleSequencedPopupValidator";

const ValidatorCases cases(
    [] {
        Norvex::Services::Container().BindInstance<IUserIcon>(std::make_shared<FakeProfile>());
        PlayerProfileConfig &config = *Norvex::Services::Config()->Get<PlayerProfileConfig>();
        config.FtueEnabled = true;
        Facts::Are("");
        // With the feature enabled but its minimum level not yet lowered, the validator must
        // refuse. Setting the level to 1 afterwards leaves the profile's facts to decide the
        // listed case.
        EXPECT_FALSE(ValidatorNamed(welcome)->IsValid()) << "before its level";
        config.FtueMinLevel = 1;
    },
    {{welcome, "HasSeenFTUE=0", "HasEditedProfile HasSeenFTUE"}});

}
}
