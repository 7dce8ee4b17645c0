#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/data/Data.h"

namespace gs::crm {

// The values of a campaign's popup, or of one of its elements, for each orientation: {"p": {...}, "l": {...}}. An
// orientation without values is not supported.
class SupportedOrientationsHelper {
public:
    enum class SupportedOrientations : int32_t { PORTRAIT, LANDSCAPE, BOTH };

    // The key of the orientations under "crm" in the descriptor.
    static constexpr std::string_view SUPPORTED_ORIENTATION_KEY = "so";
    static constexpr std::string_view PORTRAIT_KEY = "p";
    static constexpr std::string_view LANDSCAPE_KEY = "l";

    // Throws an APIError if the input has no orientation at all. The error names the actionId if the input has no id.
    explicit SupportedOrientationsHelper(const Dictionary &input, const OptionalText &actionId = {});

    bool SupportsPortrait() const { return bool(portraitValues); }
    bool SupportsLandscape() const { return bool(landscapeValues); }
    // A square screen counts as landscape.
    static bool IsScreenPortrait();
    bool SupportsCurrentOrientation() const { return IsScreenPortrait() ? SupportsPortrait() : SupportsLandscape(); }

    // Throws an error if the value is missing.
    template <typename T>
    T GetValue(std::string_view key, bool isPortrait) const {
        return data::Data::Get<T>(ValuesOf(isPortrait), key);
    }
    // Returns an empty value if there is none under the key.
    template <typename T>
    T OptValue(std::string_view key, bool isPortrait) const {
        return data::Data::Opt<T>(ValuesOf(isPortrait), key, T());
    }
    Dictionary GetCurrentOrientationRefResolution() const;

    // Writes the supported orientations into the descriptor, for the campaign service. Throws an APIError if the
    // descriptor is null.
    static void SetSupportedOrientations(const Dictionary &descriptor, SupportedOrientations orientations);
    // Reads the orientations from `config`, which is the descriptor's "crm". Returns BOTH if it has none.
    static SupportedOrientations GetSupportedOrientations(const Dictionary &config);

private:
    const Dictionary &ValuesOf(bool isPortrait) const { return isPortrait ? portraitValues : landscapeValues; }

    Dictionary portraitValues;
    Dictionary landscapeValues;
};

}
