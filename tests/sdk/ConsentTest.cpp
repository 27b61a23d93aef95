/*
 * Follows the player's consent from the region request to the analytics adapter, which notes each
 * sharing state it is told. The first tests use fake region and consent adapters, so they can hold
 * back or choose every answer, and the later ones use the game's own adapters with a fake host and
 * a real alert. Several tests start the SDK again to check what was saved, and a new start also
 * brings a new analytics fake with an empty list.
 */
#include "ModuleTest.h"
#include "engine/device/Alert.h"
#include "engine/device/Calls.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/FakeHost.h"

using Engine::HttpAnswer;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Region : GDPRPlatformBase {
  // Static, so that a test can set it before the adapter exists. Without a value Fetch stays
  // silent, which leaves the flow to its time limit.
  static inline std::optional<GDPRComplianceResult> Answer;
  void Fetch() override {
    if (Answer) SendGdprComplianceResult(*Answer, "DE");
  }
};

struct Dialog : CMPPlatformBase, LatestInstance<Dialog> {
  // Does nothing, so the question stays open until the test raises the result itself.
  void RequestConsent() override {}
};

struct Counter : AnalyticsPlatformBase, LatestInstance<Counter> {
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Firebase; }
  void Initialize(const UnifiedConsentStatus& status) override {
    // Notes the status given at initialization, so the first entry tells what analytics began with
    // and each later entry is a change.
    DataSharableChanged(status);
    InitializeFinished();
  }
  void DataSharableChanged(const UnifiedConsentStatus& status) override { Sharable.push_back(status.dataSharable); }
  std::vector<bool> Sharable;
};

class ConsentTest : public ModuleTest {
 protected:
  ConsentTest() {
    Install<GDPRPlatformBase, Region>();
    Install<AnalyticsPlatformBase, Counter>();
  }
};

TEST_F(ConsentTest, AnalyticsWaitForConsentAndARefusalPersists) {
  Install<CMPPlatformBase, Dialog>();
  Region::Answer = GDPRComplianceResult::Applies;
  Start();
  // A whole minute without an answer must neither finish the flow nor initialize analytics.
  World->Run(60, 1);
  EXPECT_FALSE(MarketingSDK::DataCollectionManager().IsFinished());
  EXPECT_THAT(Counter::Made->Sharable, IsEmpty());
  Dialog::Made->OnConsentResult.Raise({.isApplicable = true, .isConsentGiven = false}, "");
  World->Run(0.1);
  EXPECT_TRUE(MarketingSDK::DataCollectionManager().IsFinished());
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(false));

  Region::Answer = GDPRComplianceResult::Unknown;  // without a connection
  Start();
  // An empty result carries no decision, so the refusal saved by the run before has to stand.
  Dialog::Made->OnConsentResult.Raise({}, "");
  World->Run(0.1);
  EXPECT_EQ(DataCollectionSave::ConsentStatus, GDPRConsentStatus::Rejected);
  Dialog::Made->OnConsentResult.Raise({.isApplicable = true, .isConsentGiven = true}, "options");
  // The list belongs to the adapter of the second start: it began with the refusal and then heard
  // of the new consent.
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(false, true));
}

TEST_F(ConsentTest, TheFlowFinishesWhenTheRegionRequestTimesOut) {
  Region::Answer.reset();
  Start();
  DataCollectionManager& consent = MarketingSDK::DataCollectionManager();
  EXPECT_FALSE(consent.IsFinished());
  // The region never answers, so the flow has to end by itself within 7 seconds. The region then
  // counts as unknown, no consent is required and sharing is on.
  EXPECT_TRUE(World->RunUntil([&] { return consent.IsFinished(); }, 7));
  EXPECT_EQ(consent.GDPRComplianceResult(), GDPRComplianceResult::Unknown);
  EXPECT_EQ(DataCollectionSave::ConsentStatus, GDPRConsentStatus::NotRequired);
  EXPECT_EQ(consent.Status().attConsentStatus, ATTStatus::NotAvailable);
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(true));
}

TEST_F(ConsentTest, ConcurrentLocationRequestsShareOneResponse) {
  UseSettings(R"({"consentRegionAddress": "https://region.test"})");
  // Only the first answer is complete. Without a country even "gdprApplies": true gives "False ",
  // and so does a status of 500. Text that isn't JSON also logs an error, and the last case never
  // answers.
  const struct {
    std::optional<HttpAnswer> Answer;
    const char* Expected;
    std::size_t Errors;
  } cases[] = {{HttpAnswer{200, R"({"gdprApplies": true, "countryCode": "FR"})"}, "True FR", 0},
               {HttpAnswer{200, R"({"gdprApplies": true})"}, "False ", 0},
               {HttpAnswer{500, R"({"countryCode": "US"})"}, "False ", 0},
               {HttpAnswer{200, "<html>"}, "False ", 1},
               {std::nullopt, "False ", 0}};
  for (const auto& each : cases) {
    std::vector<std::string> asked, results;
    const FakeHost host("https://region.test", [&](const auto& request, const auto& answer) {
      asked.push_back(request.Address);
      if (each.Answer) answer(*each.Answer);
    });
    const Action<bool, std::string> record(
        this, [&](bool applies, const std::string& country) { results.push_back(Format("{} {}", applies, country)); });
    UserUtils::RequestLocationInfo(record);
    // The second request is made while the first is open: the host sees one address, and both
    // callbacks get the result.
    UserUtils::RequestLocationInfo(record);
    // Stops just before the time limit, when only the unanswered case may still be without
    // results. The next 0.2 seconds carry it past 5.
    World->Run(4.9);
    EXPECT_EQ(results.empty(), !each.Answer);
    World->Run(0.2);
    EXPECT_THAT(asked, ElementsAre("https://region.test/gdpr"));
    EXPECT_THAT(results, ElementsAre(each.Expected, each.Expected));
    EXPECT_EQ(TakeErrors().size(), each.Errors);
    // Only the first case names a country in a valid response, and none of the four after it may
    // overwrite that.
    EXPECT_EQ(UserUtilsSave::CountryCode, "FR") << "the last valid response";
  }
}

// The adapters that the game has.
class OwnConsentTest : public ModuleTest {
 protected:
  OwnConsentTest() {
    InstallOwn<GDPRPlatformBase>("Brivanta");
    InstallOwn<ATTPlatformBase>("TrackingTransparency");
    InstallOwn<CMPPlatformBase>("Local");
    Install<AnalyticsPlatformBase, Counter>();
    UseSettings(R"({"consentRegionAddress": "https://region.test"})");
    Assets.Write("text/terms/consent.json", R"({"Consent/Title": {"en": "Title"}, "Consent/Question": {"en": "May we?"},
                                                "Consent/Accept": {"en": "Yes"}, "Consent/Refuse": {"en": "No"}})");
  }
  static constexpr const char* Address = "https://region.test";
};

TEST_F(OwnConsentTest, TheCountryDecidesWhetherTheGdprApplies) {
  // Made straight from the registered kinds, without starting the SDK, so the adapter's own
  // results can be read.
  const auto gdpr = Engine::Kinds<GDPRPlatformBase>::All().at(0).Make();
  std::vector<std::string> results;
  gdpr->OnGdprComplianceResult.Add(this, [&](GDPRComplianceResult result, const std::string& country) {
    results.push_back(Engine::EnumName(result) + " " + country);
  });
  gdpr->Fetch();  // has no effect before Initialize
  gdpr->Initialize();
  for (const char* answer :
       {R"({"gdprApplies": true, "countryCode": "FR"})", R"({"gdprApplies": false, "countryCode": "US"})",
        R"({"gdprApplies": true, "countryCode": ""})"}) {
    const FakeHost host(Address, [&](const auto&, const auto& respond) { respond({200, answer}); });
    gdpr->Fetch();
    World->Run(0.1);
  }
  // Three results for four fetches, as the one before Initialize gives none. An empty country
  // makes the answer unusable, so it becomes Unknown with "ZZ" although the GDPR is said to apply.
  EXPECT_THAT(results, ElementsAre("Applies FR", "DoesNotApply US", "Unknown ZZ"));
}

TEST_F(OwnConsentTest, NothingIsSharedBeforeThePlayerAgrees) {
  std::optional<FakeHost> host;
  // Plays a restart of the game: the host and the world are made anew, while the saved choices
  // remain. A null region leaves the request unanswered.
  const auto begin = [&](const char* region) {
    host.reset();
    World.reset();
    World.emplace();
    host.emplace(Address, [region](const auto&, const auto& respond) {
      if (region) respond({200, region});
    });
    MarketingSDK::Start();
    // Checked straight after each start, so a saved consent or a region still being asked for
    // can't switch sharing on early.
    EXPECT_FALSE(MarketingSDK::DataCollectionManager().Status().dataSharable);
    World->Run(0.2);
  };
  const auto question = [] { return Engine::Alert::Current().Shown(); };
  const char* france = R"({"gdprApplies": true, "countryCode": "FR"})";
  begin(nullptr);  // the region request has no answer
  // With the 0.2 seconds from begin this passes the time limit of the region request.
  World->Run(7, 1);
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(true));
  begin(france);
  World->Run(60, 1);
  ASSERT_TRUE(question());
  EXPECT_FALSE(MarketingSDK::DataCollectionManager().IsFinished());
  EXPECT_THAT(Counter::Made->Sharable, IsEmpty());
  // Button 1 refuses and button 0 accepts, as the sharing states after each choice show.
  Engine::Alert::Current().Choose(1);
  World->Run(0.1);
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(false));

  begin(R"({"gdprApplies": false, "countryCode": "US"})");
  EXPECT_TRUE(MarketingSDK::DataCollectionManager().IsFinished());
  // The refusal has to survive the run in a region without the GDPR in between.
  begin(france);
  EXPECT_FALSE(question()) << "the player has refused, before a journey";
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(false));

  // The request gets no answer again, but this time the flow is finished after 0.2 seconds,
  // because the region is known from an earlier run.
  begin(nullptr);
  EXPECT_TRUE(MarketingSDK::DataCollectionManager().IsFinished()) << "a known region is not waited for";
  // Asks again although a decision is saved. The adapter is already running, so it hears of the
  // change without a restart.
  MarketingSDK::DataCollectionManager().ChangeConsent("help");
  Engine::Alert::Current().Choose(0);
  EXPECT_THAT(Counter::Made->Sharable, ElementsAre(false, true));
}

TEST_F(ConsentTest, LegalPagesOpenOnlyWebAddresses) {
  UseSettings(R"({"termsOfUseAddress": "https://well.test/terms", "privacyPolicyAddress": "file:///etc/passwd"})");
  DataCollectionManager::OpenTermsOfUsePage();
  DataCollectionManager::OpenPrivacyPolicyPage();
  // Both pages are requested, but a single call is expected: the file address is dropped without
  // reaching the device.
  EXPECT_THAT(Engine::Calls::Current().Take(), ElementsAre("OpenAddress(https://well.test/terms)"));
}

}  // namespace
