#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingScreen.h"
#include "app/outside/KelvaroAnalytics.h"

namespace Kelvaro {

/// What was answered; it is never saved.
struct UserSurveySO {
    std::string buyerPersona, childAge, musicExperience, learningMode;
    std::string teacherSchool, teacherWhereKelvaro, teacherHowKelvaro;
};

/// A few questions to a family or to a teacher, for the reports of the app's use.
class SurveyScreen : public OnboardingScreen {
public:
    void SurveyBuyerPersona(const std::string& choice) { surveyInfo.buyerPersona = choice; }
    void SurveyChildAge(const std::string& choice) { surveyInfo.childAge = choice; }
    void SurveyMusicExperience(const std::string& choice) { surveyInfo.musicExperience = choice; }
    void SurveyLearningMode(const std::string& choice) { surveyInfo.learningMode = choice; }
    void SurveyTeacherSchool(const std::string& choice) { surveyInfo.teacherSchool = choice; }
    void SurveyTeacherWhereKelvaro(const std::string& choice) { surveyInfo.teacherWhereKelvaro = choice; }
    void SurveyTeacherHowKelvaro(const std::string& choice) { surveyInfo.teacherHowKelvaro = choice; }

    void LogSurvey() {
        if (manager().isAnimating()) return;
        manager().showNextScreen();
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

    OPERATIONS(SurveyBuyerPersona, SurveyChildAge, SurveyMusicExperience, SurveyLearningMode,
               SurveyTeacherSchool, SurveyTeacherWhereKelvaro, SurveyTeacherHowKelvaro, LogSurvey)

private:
    static void report(const std::string& name, const std::string& answer) {
        KelvaroAnalytics::KAmplitude::setUserProperty("UserInfo." + name, answer);
    }

    UserSurveySO surveyInfo;
};
REGISTER(SurveyScreen);

}  // namespace Kelvaro
