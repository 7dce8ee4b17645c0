/*
 * Describes the page events and sends the request that loads a page early.
 */
#include "Game/Events/PageEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void MakeMapPage::LoadAhead(std::string pageId) {
    MakeMapPage page;
    page.PageId = std::move(pageId);
    // Tells handlers that the page is only to be loaded.
    page.OnlyLoads = true;
    Norvex::Services::Event()->Dispatch(page);
}

DESCRIBED_TYPE(MakeMapPage, "Tarrowby.MakeMapPage")
DESCRIBED_TYPE(ReturnToMapPage, "Tarrowby.ReturnToMapPage")

}
