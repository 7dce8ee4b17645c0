/*
 * Checks that the backend's analytics endpoints store well-formed records once and refuse
 * malformed ones. A test posts forms over HTTP, then steers the backend's AnalyticsCollector
 * directly to read the rows it has stored. The backend is a member of the fixture, so a test
 * starts with a collector of its own and rows don't carry over from one test to the next.
 */
#include "StandIns/Backend/Analytics/AnalyticsCollector.h"
#include "StandIns/Backend/BackendFixture.h"

#include "Foundation/Uri.h"

namespace StandIns {
namespace {

using testing::ElementsAre;

struct CollectorTest : BackendTest {
    // Makes a form of fields that are given as "key|value".
    static std::string Form(std::initializer_list<std::string_view> fields) {
        std::string form;
        for (const std::string_view field : fields) {
            const size_t end = field.find('|');
            // Begin turns quotes only in the finished body, so they are turned here, before the
            // escaping. The escaping keeps "&" and "=" within a value from splitting it:
            // "event_cd=A&json_val={}" arrives as one field.
            form += (form.empty() ? "" : "&") + Uri::EscapeDataString(field.substr(0, end)) + "=" +
                    Uri::EscapeDataString(Replace(field.substr(end + 1), "'", "\""));
        }
        return form;
    }
    int Batch(std::string_view body, const WebHeaders &headers = {}) {
        return Fetch("POST", "/quorvant_tracking/process_queue.php?user_cd=u1", body, headers).status;
    }
    std::vector<std::string> Rows(const std::vector<Dictionary> &rows) {
        std::vector<std::string> texts;
        for (const Dictionary &row : rows)
            texts.push_back(Text(row));
        return texts;
    }
};

TEST_F(CollectorTest, CountsEachRecordOnce) {
    const std::string batch = Form({"events[17][0]|event_cd=A&json_val={'x':'&json_val=1'}",
                                    "sessions[17]|json_val={'os':'11'}", "sessions[17]|18=&json_val={}"});
    // A form that has the same field twice is refused.
    EXPECT_EQ(Batch(batch), 400);
    // Sent one by one and twice over, the three fields leave one event and two session rows: the
    // second round adds nothing. The event's data holds "&json_val=1" itself and must come back
    // uncut.
    const std::string event = Form({"events[17][0]|event_cd=A&json_val={'x':'&json_val=1'}"});
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Batch(event), 200);
        EXPECT_EQ(Batch(Form({"sessions[17]|json_val={'os':'11'}"})), 200);
        EXPECT_EQ(Batch(Form({"sessions[17]|18=&json_val={}"})), 200);
    }
    EXPECT_THAT(Rows(backend.Steer<AnalyticsCollector>()->Events()),
                ElementsAre("{'user':'u1','session':'17','number':0,'id':'A','data':{'x':'&json_val=1'}}"));
    EXPECT_THAT(Rows(backend.Steer<AnalyticsCollector>()->Sessions()),
                ElementsAre("{'user':'u1','session':'17','ended':'','data':{'os':'11'}}",
                            "{'user':'u1','session':'17','ended':'18','data':{}}"));
}

TEST_F(CollectorTest, TakesLargeBatches) {
    const std::string text(100'000, 'x');
    EXPECT_EQ(Batch(Form({"events[17][0]|event_cd=A&json_val={'x':'" + text + "'}"})), 200);
    EXPECT_EQ(backend.Steer<AnalyticsCollector>()->Events().size(), 1u);
}

// One bad field refuses the whole batch: the sixth body has a sound event beside the unknown field
// "other", yet no event is stored at the end.
TEST_F(CollectorTest, RefusesWhatIsMalformed) {
    for (const std::string &body :
         {std::string("plain"), Form({"events[17]|event_cd=A&json_val={}"}),
          Form({"events[17][x]|event_cd=A&json_val={}"}), Form({"events[17][0]|event_cd=A"}),
          Form({"events[17][0]|event_cd=A&json_val={"}),
          Form({"events[17][0]|event_cd=A&json_val={}", "other|json_val={}"}), Form({"sessions[]|json_val={}"})})
        EXPECT_EQ(Batch(body), 400) << body;
    EXPECT_EQ(Batch("a=b", {{"Content-Encoding", "gzip"}}), 400);
    EXPECT_THAT(backend.Steer<AnalyticsCollector>()->Events(), testing::IsEmpty());
}

TEST_F(CollectorTest, ConfirmsPurchases) {
    for (const char *path :
         {"/android_microtransactions/record_transaction.php", "/microtransactions_no_udid/record_transaction.php"}) {
        // Both paths get the same transaction "t 1", and one purchase is stored. The answer's
        // "result" is JSON within a JSON string, hence the escaped quotes.
        const Answer answer = Fetch("POST", path, "app_store_id=coins&store_transaction_id=t%201");
        EXPECT_EQ(answer.body, R"({"result":"{\"product\":{\"app_store_id\":\"coins\"}}"})");
        EXPECT_EQ(Fetch("POST", path, "store_transaction_id=t2").status, 400);
    }
    EXPECT_THAT(Rows(backend.Steer<AnalyticsCollector>()->Purchases()),
                ElementsAre("{'transactionId':'t 1','product':'coins',"
                            "'data':{'app_store_id':'coins','store_transaction_id':'t 1'}}"));
}

}
}
