// The names under which results keep their arrays. Each stands here once, for those who write and
// those who read. Case does not matter in them.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// T is int, double or std::string.
template <class T>
struct ResultItem {
  std::string_view name;  // at most 18 characters
};

namespace item {

// ---- Common part: what was analysed
inline constexpr ResultItem<std::string> analysisType{"Analysis Type"};  // the run type
inline constexpr ResultItem<std::string> objectName{"Object Name"};
inline constexpr ResultItem<std::string> objectDescription{"Object Desc"};
inline constexpr ResultItem<std::string> timeAndDate{"Time and Date"};
inline constexpr ResultItem<int> cpuTime{"CPU time used"};  // whole seconds

// The settings of the analysis as its report prints them, one element for each row
inline constexpr ResultItem<std::string> settingMethods{"AnalysisSettings1"};
inline constexpr ResultItem<std::string> settingOptions{"AnalysisSettings2"};
inline constexpr ResultItem<std::string> settingValues{"AnalysisSettings3"};

// One element for each variable of the model
inline constexpr ResultItem<std::string> variableName{"Variable Name"};
inline constexpr ResultItem<std::string> variableType{"Variable Type"};
inline constexpr ResultItem<int> variableDimension{"Variable Dim"};
inline constexpr ResultItem<int> firstV{"V-space coord"};
inline constexpr ResultItem<int> firstZ{"Z-space coord"};
inline constexpr ResultItem<int> madeByEngine{"MIRUSK defined"};
inline constexpr ResultItem<int> importanceGroups{"Importance Groups"};
inline constexpr ResultItem<int> generatedNumber{"Generated Disno"};
inline constexpr ResultItem<int> generatedVariables{"GenDis Variables"};
// Names of the coordinates of a function variable; the variable's name follows.
inline constexpr std::string_view coordinatesOf = "FunCoo";
inline constexpr ResultItem<std::string> importanceLabels{"Importance"};

// One element for each parameter by which there are sensitivities
inline constexpr ResultItem<std::string> sensitivityVariable{"Sens Var Name"};
inline constexpr ResultItem<std::string> sensitivityVariableType{"Sens Var Type"};
inline constexpr ResultItem<std::string> sensitivityParameter{"Sens Var Param"};
inline constexpr ResultItem<double> sensitivityParameterValue{"Sens Param Value"};

inline constexpr ResultItem<std::string> singleEventName{"Single Event Name"};
inline constexpr ResultItem<std::string> singleEventVariable{"Single Event Var"};
inline constexpr ResultItem<int> singleEventRelation{"Single Event Type"};
inline constexpr ResultItem<double> singleEventThreshold{"Single Event Thres"};
inline constexpr ResultItem<std::string> compoundEventName{"Compoun Event Name"};
inline constexpr ResultItem<std::string> compoundEventType{"Compoun Event Type"};
inline constexpr ResultItem<std::string> probabilityEventName{"ProbEvent Name"};
inline constexpr ResultItem<std::string> eventOrVariable{"EveVar"};
inline constexpr ResultItem<int> singleEvents{"NSEve"};
inline constexpr ResultItem<int> compoundEvents{"NCSEve"};
inline constexpr ResultItem<int> isUnion{"FORM/SORM union"};

inline constexpr ResultItem<std::string> studyName{"Param Study Name"};
inline constexpr ResultItem<int> studyType{"Param Study Type"};
inline constexpr ResultItem<int> studySteps{"Param Study Numb"};
inline constexpr ResultItem<double> studyValues{"Param Study Value"};
inline constexpr ResultItem<int> studySensitivity{"Param Study Sens"};
inline constexpr ResultItem<std::string> secondStudyName{"Para2 Study Name"};
inline constexpr ResultItem<double> secondStudyValues{"Para2 Study Value"};
inline constexpr ResultItem<int> reportedVariables{"Param Study Variab"};
inline constexpr ResultItem<int> reportedCoordinates{"Param Study Coord"};
inline constexpr ResultItem<int> reportedZ{"Param Study Zindex"};

// ---- Probabilities
inline constexpr ResultItem<int> type{"Type"};
inline constexpr ResultItem<double> betaForm{"Beta FORM"};
inline constexpr ResultItem<double> betaSorm{"Beta SORM"};
inline constexpr ResultItem<double> probabilityForm{"Prob FORM"};
inline constexpr ResultItem<double> probabilitySorm{"Prob SORM"};
inline constexpr ResultItem<double> densityForm{"Deriv prob FORM"};  // of equality events
inline constexpr ResultItem<double> densitySorm{"Deriv prob SORM"};
inline constexpr ResultItem<double> probabilityLower{"Prob lower bound"};
inline constexpr ResultItem<double> probabilityUpper{"Prob upper bound"};
inline constexpr ResultItem<double> betaLower{"Beta lower bound"};
inline constexpr ResultItem<double> betaUpper{"Beta upper bound"};
inline constexpr ResultItem<double> crossingRateForm{"Crossing Rate FORM"};
inline constexpr ResultItem<double> crossingRateSorm{"Crossing Rate SORM"};
inline constexpr ResultItem<double> probability{"Probability"};
inline constexpr ResultItem<double> probabilityDeviation{"Stdv(Prob)"};
inline constexpr ResultItem<double> correction{"Correction"};  // of the FORM probability
inline constexpr ResultItem<double> correctionDeviation{"Stdv(Correc)"};
inline constexpr ResultItem<double> betaAxisOrthogonal{"Beta AOS"};
inline constexpr ResultItem<double> betaDesignPoint{"Beta DPS"};

// The same at the start of a process in time
inline constexpr ResultItem<double> betaFormAtStart{"Beta0 FORM"};
inline constexpr ResultItem<double> betaSormAtStart{"Beta0 SORM"};
inline constexpr ResultItem<double> probabilityFormAtStart{"Prob0 FORM"};
inline constexpr ResultItem<double> probabilitySormAtStart{"Prob0 SORM"};
inline constexpr ResultItem<double> probabilityLowerAtStart{"Prob0 lower bound"};
inline constexpr ResultItem<double> probabilityUpperAtStart{"Prob0 upper bound"};
inline constexpr ResultItem<double> betaLowerAtStart{"Beta0 lower bound"};
inline constexpr ResultItem<double> betaUpperAtStart{"Beta0 upper bound"};

// ---- Sensitivities and importance
inline constexpr ResultItem<int> hasSensitivities{"Sensitivity"};  // 1
inline constexpr ResultItem<int> sensitivityActive{"Sens Active"};
// Followed by the name of what is derived; those in use:
inline constexpr std::string_view sensitivityOf = "Sens ";
inline constexpr ResultItem<double> sensitivityBeta{"Sens Beta"};
inline constexpr ResultItem<double> sensitivityProbability{"Sens Prob"};
inline constexpr ResultItem<double> sensitivityLogProbability{"Sens Lg10(P)"};
inline constexpr ResultItem<double> sensitivityDensity{"Sens Deriv"};
inline constexpr ResultItem<double> sensitivityRate{"Sens Rate"};
inline constexpr ResultItem<double> sensitivityBetaAtStart{"Sens Beta0"};
inline constexpr ResultItem<double> sensitivityProbabilityAtStart{"Sens Prob0"};
inline constexpr ResultItem<double> sensitivityMean{"Sens Mean"};
inline constexpr ResultItem<double> sensitivityDeviation{"Sens Standard Dev"};
inline constexpr ResultItem<double> sensitivitySkewness{"Sens Skewness"};
inline constexpr ResultItem<double> sensitivityKurtosis{"Sens Kurtosis"};
inline constexpr ResultItem<double> deviationOfSensitivityBeta{"Stdv(Sens Beta)"};
inline constexpr ResultItem<double> deviationOfSensitivityProbability{"Stdv(Sens Prob)"};
inline constexpr ResultItem<double> deviationOfSensitivityLogProbability{"Stdv(Sens Lg10(P))"};
inline constexpr ResultItem<double> covarianceOfSensitivity{"Covar(P,dP/dParam)"};
inline constexpr ResultItem<double> importance{"Importance"};  // in per cent
inline constexpr ResultItem<double> importanceOfRate{"Importance Rate"};
inline constexpr ResultItem<double> deviationOfImportance{"Stdv(Importance)"};
inline constexpr ResultItem<double> byMeans{"d(Prob)/d(Mu)"};  // of the normal coordinates
inline constexpr ResultItem<double> deviationByMeans{"Stdv(dP/dMu)"};
inline constexpr ResultItem<double> covarianceByMeans{"Covar(P,dP/dMu)"};

// ---- Cut sets and the points at which they are linearised
inline constexpr ResultItem<int> numberOfEvents{"Number of Events"};
inline constexpr ResultItem<int> eventNumbers{"Event Numbers"};
inline constexpr ResultItem<int> eventNumber{"Event Number"};  // of the global event: 1
inline constexpr ResultItem<int> linearisations{"Number of lineariz"};
inline constexpr ResultItem<int> cutSets{"Number of cut sets"};
inline constexpr ResultItem<int> cutSetNumbers{"Cut numbers"};
inline constexpr ResultItem<double> cutSetCorrelations{"Cut matrix"};
inline constexpr ResultItem<int> numberOfVariables{"No of Variables"};
inline constexpr ResultItem<int> variableNumbers{"Variable numbers"};
inline constexpr ResultItem<double> pointX{"X-space point"};
inline constexpr ResultItem<double> pointV{"V-space point"};
inline constexpr ResultItem<double> pointZ{"Z-space point"};
inline constexpr ResultItem<double> generatedValue{"GDS Fractile"};
inline constexpr ResultItem<double> generatedFractile{"GDS V-argument"};

// ---- Distributions
inline constexpr ResultItem<int> coordinates{"Number of Coord"};
inline constexpr ResultItem<int> topVariable{"Top Variable"};
inline constexpr ResultItem<double> mean{"Mean"};
inline constexpr ResultItem<double> deviation{"Standard Dev"};
inline constexpr ResultItem<double> skewness{"Skewness"};
inline constexpr ResultItem<double> kurtosis{"Kurtosis"};
inline constexpr ResultItem<int> points{"Number of points"};
inline constexpr ResultItem<double> fractiles{"Fractiles"};
inline constexpr ResultItem<double> probabilities{"Probabilities"};

// ---- Simulations, with what they need to go on
inline constexpr ResultItem<int> simulations{"Number of Sim"};
inline constexpr ResultItem<int> conditionedSimulations{"Number of Cond Sim"};
inline constexpr ResultItem<double> simulationValues{"Simulations"};
inline constexpr ResultItem<int> simulationCounts{"Simulations"};
inline constexpr ResultItem<double> simulationSums{"SimulationSums"};
// These two begin with what all runs have counted. Behind it stand the last estimates on the way:
// in the first one simulations, hits and trials, in the second one probability and deviation.
inline constexpr std::size_t mostEstimates = 100;
constexpr std::size_t countsOfEstimate(std::size_t estimate) { return 5 + 3 * estimate; }
constexpr std::size_t sumsOfEstimate(std::size_t estimate) { return 4 + 2 * estimate; }
inline constexpr ResultItem<double> sortedSimulations{"Sorted Simulations"};
inline constexpr ResultItem<double> shiftAndScale{"DistSim ShiftScale"};
inline constexpr ResultItem<double> distributionSums[]{
    {"DistSim S0"}, {"DistSim S1"}, {"DistSim S2"}, {"DistSim S3"}};
inline constexpr ResultItem<double> processTimes{"DPCTpt TIMPT"};
inline constexpr ResultItem<double> processPowers[]{
    {"DPCSim SUMX1"}, {"DPCSim SUMX2"}, {"DPCSim SUMX3"}, {"DPCSim SUMX4"}};
inline constexpr ResultItem<double> processSums[]{
    {"DPCSim S0"}, {"DPCSim S1"}, {"DPCSim S2"}, {"DPCSim S3"}};
inline constexpr ResultItem<double> processShift{"DPCSim Shift"};
inline constexpr ResultItem<double> searchLimits{"Search limits"};  // along a direction
inline constexpr ResultItem<int> randomSeeds{"Random seeds"};       // where the stream stands,
inline constexpr ResultItem<double> randomHeld{"Random held"};      // and the deviate it holds

// ---- Deterministic analysis
inline constexpr ResultItem<int> pointType{"PntTyp"};
inline constexpr ResultItem<int> topEvent{"TopEve"};
inline constexpr ResultItem<double> eventValues{"EveVal"};
inline constexpr ResultItem<int> topVariableNumber{"TopVar"};
inline constexpr ResultItem<double> topVariableValues{"TopVarVal"};
inline constexpr ResultItem<int> pointVariables{"NVar"};
inline constexpr ResultItem<int> pointVariableNumbers{"VarNo"};
inline constexpr ResultItem<int> pointVariableKinds{"VarTyp"};

}  // namespace item

// Counts and facts that a result keeps beside the options of its analysis, for RSIVAL.
namespace resultValue {
inline constexpr std::string_view sensitivityChoice = "PARSNS";  // 1 none, 2 selected, 3 all
inline constexpr std::string_view sensitivities = "NSENSI";
inline constexpr std::string_view conditioned = "CONDAN";
inline constexpr std::string_view globalEvent = "GLOBEV";
inline constexpr std::string_view generatedDistributions = "NGENDS";
inline constexpr std::string_view complement = "CONVPA";     // of a union
inline constexpr std::string_view studyVariable = "PSTVAR";  // 0: there was no parameter study
inline constexpr std::string_view studyValues = "PSTNVL";    // how many
}  // namespace resultValue
}  // namespace korvelt
