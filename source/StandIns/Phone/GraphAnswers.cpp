#include "StandIns/Phone/GraphAnswers.h"

namespace StandIns {

Dictionary AnswerGraphRequest(const People::Person &, std::string_view, Norvex::HTTPMethod) {
    return {{"error", Dictionary{{"type", "GraphMethodException"}, {"message", "The request is not known"}}}};
}

}
