/*
 * Gathers the answers of the survey's buttons in one record and passes them on in two ways.
 * LogSurvey turns the page and sets them as user properties for the usage reports, while leave
 * hands the answered questions to the engine's analytics. In both, the buyer persona decides
 * whether the family's or the teacher's questions count, since a child or parent may have opened
 * the wrong page and answered there.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingScreen.h"
#include "accounts/onboarding/games/SurveyNavigationScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "engine/analytics/Analytics.h"

namespace Kelvaro {

/// What was answered.
struct UserSurveySO {
    std::string buyerPersona, childAge, musicExperience, learningMode;
    std::string teacherSchool, teacherWhereKelvaro, teacherHowKelvaro;

    FIELDS(buyerPersona, childAge, musicExperience, learningMode, teacherSchool, teacherWhereKelvaro,
           teacherHowKelvaro)
};

/// A few questions to a family or to a teacher, for the reports of the app's use.
class SurveyScreen : public OnboardingScreen {
public:
    // Like the setters below, it replaces the earlier choice, so a change of mind leaves one
    // answer to each question.
    void SurveyBuyerPersona(const std::string& choice) { surveyInfo.buyerPersona = choice; }
    void SurveyChildAge(const std::string& choice) { surveyInfo.childAge = choice; }
    void SurveyMusicExperience(const std::string& choice) { surveyInfo.musicExperience = choice; }
    void SurveyLearningMode(const std::string& choice) { surveyInfo.learningMode = choice; }
    void SurveyTeacherSchool(const std::string& choice) { surveyInfo.teacherSchool = choice; }
    void SurveyTeacherWhereKelvaro(const std::string& choice) { surveyInfo.teacherWhereKelvaro = choice; }
    void SurveyTeacherHowKelvaro(const std::string& choice) { surveyInfo.teacherHowKelvaro = choice; }

    void LogSurvey() {
        // A tap while the pages slide is dropped, so a quick second tap doesn't report the survey
        // again.
        if (manager().isAnimating()) return;
        manager().showNextScreen();
        // Whatever isn't Kid or Parent, an unanswered question included, is reported with the
        // teacher's properties.
        if (surveyInfo.buyerPersona == "Kid" || surveyInfo.buyerPersona == "Parent") {
            report("BuyerPersona", surveyInfo.buyerPersona);
            report("ChildAge", surveyInfo.childAge);
            report("MusicExperience", surveyInfo.musicExperience);
            report("LearningMode", surveyInfo.learningMode);
        } else {
            report("TeacherSchool", surveyInfo.teacherSchool);
            report("TeacherWhereKelvaro", surveyInfo.teacherWhereKelvaro);
            report("TeacherHowKelvaro", surveyInfo.teacherHowKelvaro);
        }
        KelvaroAnalytics::KAmplitude::logEvent("Survey finished");
    }

    /// What was answered counts, whichever button leads on.
    bool leave() override {
        keepAnswers();
        return true;
    }

    /// Who has chosen the wrong questions goes back to the choice.
    bool goBack() override {
        auto& pages = *get<SurveyNavigationScript>();
        if (pages.isOnFirstPage()) return true;
        // Goes straight to the first page from whichever one is open, not one page back. The
        // answers given so far stay in surveyInfo.
        pages.NavigationChoice(0);
        return false;
    }

    OPERATIONS(SurveyBuyerPersona, SurveyChildAge, SurveyMusicExperience, SurveyLearningMode,
               SurveyTeacherSchool, SurveyTeacherWhereKelvaro, SurveyTeacherHowKelvaro, LogSurvey)

private:
    void keepAnswers() {
        const bool isTeacher = surveyInfo.buyerPersona == "Teacher";
        engine::Json given;
        // A question counts when its teacher prefix agrees with isTeacher. For a Parent, childAge
        // gives false == false and is kept, while teacherSchool gives true == false and is left
        // out.
        UserSurveySO::eachField(surveyInfo, [&](std::string_view name, const std::string& answer) {
            // Those on a page that was opened by mistake don't count.
            const bool isAsked = name == "buyerPersona" || name.starts_with("teacher") == isTeacher;
            if (isAsked && !answer.empty()) given[std::string(name)] = answer;
        });
        // The exchange stores the new answers and compares the earlier ones with them, so leaving
        // twice with the same answers passes them on once. An empty set ends before the exchange
        // and doesn't overwrite what was kept.
        if (given.empty() || std::exchange(kept_, given) == given) return;
        engine::analytics().keepAnswers("A few questions, if you like", given);
    }

    static void report(const std::string& name, const std::string& answer) {
        KelvaroAnalytics::KAmplitude::setUserProperty("UserInfo." + name, answer);
    }

    UserSurveySO surveyInfo;
    engine::Json kept_;
};
REGISTER(SurveyScreen);

}  // namespace Kelvaro
