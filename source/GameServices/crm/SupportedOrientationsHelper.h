#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/data/Data.h"

namespace gs::crm {

// What a popup of a campaign, or a piece of one, says for each way up: {"p": {...}, "l": {...}}. Where it says nothing,
// it cannot be shown that way.
class SupportedOrientationsHelper {
public:
    enum class SupportedOrientations : int32_t { PORTRAIT, LANDSCAPE, BOTH };

    // Under "crm" in the descriptor.
    static constexpr std::string_view SUPPORTED_ORIENTATION_KEY = "so";
    static constexpr std::string_view PORTRAIT_KEY = "p";
    static constexpr std::string_view LANDSCAPE_KEY = "l";

    // Without either it is an APIError, which names the piece. The id stands in where it has none.
    explicit SupportedOrientationsHelper(const Dictionary &input, const OptionalText &actionId = {});

    bool SupportsPortrait() const { return bool(portraitValues); }
    bool SupportsLandscape() const { return bool(landscapeValues); }
    // A screen as wide as high lies on its side.
    static bool IsScreenPortrait();
    bool SupportsCurrentOrientation() const { return IsScreenPortrait() ? SupportsPortrait() : SupportsLandscape(); }

    // What is missing is an error here,
    template <typename T>
    T GetValue(std::string_view key, bool isPortrait) const {
        return data::Data::Get<T>(ValuesOf(isPortrait), key);
    }
    // and the empty value here.
    template <typename T>
    T OptValue(std::string_view key, bool isPortrait) const {
        return data::Data::Opt<T>(ValuesOf(isPortrait), key, T());
    }
    Dictionary GetCurrentOrientationRefResolution() const;

    // How the game can be held, as the descriptor says it to the campaign service. None is an APIError.
    static void SetSupportedOrientations(const Dictionary &descriptor, SupportedOrientations orientations);
    // From what stands under "crm".
    static SupportedOrientations GetSupportedOrientations(const Dictionary &config);

private:
    const Dictionary &ValuesOf(bool isPortrait) const { return isPortrait ? portraitValues : landscapeValues; }

    Dictionary portraitValues;
    Dictionary landscapeValues;
};

}
