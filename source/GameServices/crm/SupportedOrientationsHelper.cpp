/*
 * Takes the portrait and landscape values out of a definition, and stores the supported
 * orientations as a number in a descriptor, from whose "crm" part they are read back.
 */
#include "GameServices/crm/SupportedOrientationsHelper.h"

#include "Hostside/Window/Screen.h"

namespace gs::crm {

using data::Data;

SupportedOrientationsHelper::SupportedOrientationsHelper(const Dictionary &input, const OptionalText &actionId)
    : portraitValues(Data::Opt<Dictionary>(input, PORTRAIT_KEY, nullptr)),
      landscapeValues(Data::Opt<Dictionary>(input, LANDSCAPE_KEY, nullptr)) {
    // One orientation is enough: {"p": {...}} passes and leaves landscapeValues null.
    if (!portraitValues && !landscapeValues)
        throw APIError("Missing CRM Assets orientation definition. {0}",
                       Format("Type: {0} - Id: {1}", Data::Opt<std::string>(input, "type", "Root"),
                              Data::Opt<std::string>(input, "id", actionId.value_or(""))));
}

bool SupportedOrientationsHelper::IsScreenPortrait() { return Screen::Width() < Screen::Height(); }

Dictionary SupportedOrientationsHelper::GetCurrentOrientationRefResolution() const {
    return GetValue<Dictionary>("refRes", IsScreenPortrait());
}

void SupportedOrientationsHelper::SetSupportedOrientations(const Dictionary &descriptor,
                                                           SupportedOrientations orientations) {
    if (!descriptor)
        throw APIError("Trying to set supported orientations on a null object");
    // Gives {"crm": {"so": 2}} for BOTH. The number is the position in the enum, so reordering the
    // enum changes the meaning of descriptors already written.
    Data::SetPath(descriptor, int32_t(orientations), "crm", SUPPORTED_ORIENTATION_KEY);
}

SupportedOrientationsHelper::SupportedOrientations
SupportedOrientationsHelper::GetSupportedOrientations(const Dictionary &config) {
    // Looks for the key directly in `config`, since the caller has already stepped into "crm".
    return SupportedOrientations(
        Data::Opt<int32_t>(config, SUPPORTED_ORIENTATION_KEY, int32_t(SupportedOrientations::BOTH)));
}

}
