#include "LevelEditor/Soak/WinrateRegressorModelRunner.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/WebRequest.h"
#include "LevelEditor/Soak/UserSettingsDefinitionSoakTester.h"

namespace LevelEditor {

using ModelRunner = WinrateRegressorModelRunner;

static constinit ProcessWide<std::vector<std::string>> knownModels;

static void LogProblem(std::string_view problem) { Norvex::Services::GetLogger<ModelRunner>().Error("{0}", problem); }

static std::string BaseAddress(const PexlarConfigSoakTester &config) {
    const std::string &own = UserSettingsDefinitionSoakTester::Instance().winrateMLModelOverrideURL;
    return ServerRoot::Fill(own.empty() ? config.soakTesterSetup.winRatePredictionModel.getModelsUrl : own);
}

const std::vector<std::string> &ModelRunner::Models() { return knownModels.Get(); }

// --- Prediction ---

std::optional<std::string> ModelRunner::ParseInputs(const std::vector<std::string> &modelInputs) {
    if (modelInputs.size() < 8) {
        LogProblem("Invalid winrate input.");
        return {};
    }
    ModelRequestData request;
    request.difficulty = modelInputs[1];
    const auto read = [&]<typename T>(size_t index, std::string_view name, T &value) {
        const std::optional<T> parsed = TryParse<T>(modelInputs[index]);
        if (!parsed)
            LogProblem("Invalid " + std::string(name) + " input.");
        value = parsed.value_or(T());
        return bool(parsed);
    };
    const bool isWhole = read(0, "winrate", request.winrate) && read(2, "gameMode", request.gameMode) &&
                         read(3, "numColors", request.numColors) && read(4, "goalCount", request.goalCount) &&
                         read(5, "conveyorBelt", request.conveyorBelt) && read(6, "chocolate", request.chocolate) &&
                         read(7, "fruitRoll", request.fruitRoll);
    return isWhole ? std::optional(request.ToJson()) : std::nullopt;
}

std::string ModelRunner::ModelRequestData::ToJson() const {
    const Dictionary members;
    members.Set("winrate", winrate);
    members.Set("difficulty", difficulty);
    members.Set("gameMode", gameMode);
    members.Set("numColors", numColors);
    members.Set("goalCount", goalCount);
    members.Set("conveyorBelt", conveyorBelt);
    members.Set("chocolate", chocolate);
    members.Set("fruitRoll", fruitRoll);
    return Json::Stringify(members);
}

float ModelRunner::RunHttpModelRequest(const PexlarConfigSoakTester &config, const std::string &requestParameters) {
    const std::string &model = UserSettingsDefinitionSoakTester::Instance().winrateMachineLearningModel;
    if (model.empty())
        return -1;
    std::string route = config.soakTesterSetup.winRatePredictionModel.predictionRoute;
    if (const size_t place = route.find("{0}"); place != std::string::npos)
        route.replace(place, 3, model);
    try {
        WebRequest request("POST", BaseAddress(config) + route);
        request.SetHeader("Content-Type", "application/json");
        request.SetBody(Bytes(requestParameters.begin(), requestParameters.end()));
        request.SendAndWait(TimeSpan::FromSeconds(1));
        if (request.IsConnectionError())
            throw Error(request.Error());
        if (request.ResponseCode() != 200) {
            LogProblem("HTTP request error: " + request.Error());
            return -1;
        }
        const Dictionary answer = Json::Parse(std::string(request.Body().begin(), request.Body().end())).AsDictionary();
        return Convert<float>(answer["predicted_winrate"]);
    } catch (...) {
        LogProblem("Winrate prediction error: " + Foundation::Describe(std::current_exception()));
        return -1;
    }
}

// --- The service's models ---

void ModelRunner::FetchModels(const PexlarConfigSoakTester &config, const ModelsCallback &success,
                              const Action &failure) {
    const auto request = std::make_shared<WebRequest>("GET", BaseAddress(config));
    // The callback keeps the request alive until it has been answered.
    request->OnCompleted.Add([request = request, success, failure] {
        std::vector<std::string> models;
        std::string problem = request->Error();
        if (problem.empty()) {
            try {
                for (const Value &model :
                     Json::Parse(std::string(request->Body().begin(), request->Body().end())).AsList())
                    models.push_back(Convert<std::string>(model));
            } catch (const Error &error) {
                problem = error.Message();
            }
        }
        if (problem.empty()) {
            knownModels.Get() = std::move(models);
            success(Models());
        } else {
            LogProblem("HTTP request error: " + problem);
            failure();
        }
    });
    request->Send();
}

}
