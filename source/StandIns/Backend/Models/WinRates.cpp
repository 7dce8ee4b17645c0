#include "StandIns/Backend/Models/WinRates.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"

#include <cmath>

namespace StandIns {

// The models that predict a level's win rate, each with its carelessness: the higher it is, the more do colours, goals
// and obstacles lower the win rate.
static constexpr std::pair<std::string_view, double> MODELS[] = {{"regulars", 0.5}, {"newcomers", 1}};

WinRates::WinRates(Frame &frame) : Service(frame) {
    frame.OnPath("GET", "/win-rates/models", [](const Request &) {
        const List names;
        for (const auto &[name, carelessness] : MODELS)
            names.Add(name);
        return Answer::OfJson(names);
    });
    frame.OnPath("POST", "/win-rates/models/{model}", &WinRates::Predict);
}

Answer WinRates::Predict(const Request &request) {
    const auto model =
        std::ranges::find(MODELS, request.arguments.at("model"), &std::pair<std::string_view, double>::first);
    if (model == std::end(MODELS))
        throw Refusal(404, "There is no such model");
    const Dictionary level = request.JsonBody();
    const auto number = [&](std::string_view key) { return Convert<double>(ValueAt(level, key)); };
    const double watched = 0.1 * std::max(0.0, number("numColors") - 4) + 0.05 * number("goalCount") +
                           0.1 * ((number("conveyorBelt") > 0) + (number("chocolate") > 0) + (number("fruitRoll") > 0));
    const double rate = std::pow(std::clamp(number("winrate"), 0.0, 1.0), 1 + model->second * watched);
    return Answer::OfJson(Dictionary{{"predicted_winrate", rate}});
}

BACKEND_SERVICE(WinRates)

}
