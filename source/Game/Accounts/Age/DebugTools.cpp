/*
 * Adds a debug page that shows the player's age class and has buttons to reset his age and to
 * refresh the compliance status. The reset goes through the game's own service, while the display
 * and the refresh use the compliance service directly.
 */
#include "Game/Accounts/Age/AgeGateService.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "ComplianceSdk/IComplianceService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

using Kelvane::ComplianceSdk::IComplianceService;

MENU_TOOL(AgeGateWidget, "AgeGate") {
    const auto compliance = page.First<IComplianceService>();
    compliance.Field("Age",
                     [](IComplianceService &service) -> std::optional<std::string> {
                         const auto state = service.ComplianceState();
                         // Without a state there is no age class to read, so the field gets no
                         // value.
                         return state ? std::optional("AgeClass: " + NameOf(state->AgeClass())) : std::nullopt;
                     },
                     {.name = "ageGateStatus"});
    page.First<AgeGateService>().Button("Reset", &AgeGateService::Reset, {.name = "ageGateResetBtn"});
    compliance.Button("Refresh",
                      [](IComplianceService &service) {
                          // A failed refresh reports through the future, so it is caught and
                          // logged here.
                          service.RefreshComplianceStatus()->Catch([](const std::exception_ptr &error) {
                              Norvex::CaughtExceptionLogger::Error<AgeGateWidget>(error);
                          });
                      },
                      {.name = "ageGateRefreshBtn"});
}

}
