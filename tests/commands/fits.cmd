% run: /NAME=fit /STATUS=NEW
% The sum of three exponential lives has a gamma distribution with K = 3 and Lambda = 1. It is fitted
% to simulations, by maximum likelihood and by moments, and to a parameter study.
CREATE VARIABLE T1 ' ' DISTRIBUTION Exponential Mean-Low '1' '0'
CREATE VARIABLE T2 ' ' DISTRIBUTION Exponential Mean-Low '1' '0'
CREATE VARIABLE T3 ' ' DISTRIBUTION Exponential Mean-Low '1' '0'
CREATE VARIABLE TOTAL ' ' FUNCTION Sum ( ONLY 'T1' 'T2' 'T3' )
DEFINE ANALYSIS-OPTION SEEDS DEFAULT
SELECT ANALYSIS-METHOD DISTRIBUTION-ANALYSIS LATIN-HYPERCUBE-SIMULATION
DEFINE DISTRIBUTION-SIMULATION LATIN-HYPERCUBE-SIMULATION 2000
RUN DISTRIBUTION-ANALYSIS VARIABLE TOTAL
SAVE RESULT SIMUL 'Sum of three lives'
CREATE VARIABLE LIKELY ' ' FITTED-DISTRIBUTION Gamma K-Lambda-Low 'FIT' 'FIT' '0' RESULT SIMUL
CREATE VARIABLE MOMENTS ' ' FITTED-DISTRIBUTION Gamma K-Lambda-Low 'FIT' 'FIT' '0'
  RESULT-MOMENTFIT SIMUL
% Other words alone leave the distribution as it is: the moments are still those of all simulations.
CHANGE VARIABLE MOMENTS 'Other words' : : : : : : : : : :

% A plain variable becomes a fitted one, and plain again.
CREATE VARIABLE PLAIN ' ' DISTRIBUTION Weibull Alp-Beta-Low '10' '2' '0'
CHANGE VARIABLE PLAIN ' ' FITTED-DISTRIBUTION : : 'FIT' 'FIT' '0'
  OBSERVATION UNWEIGHTED ( ONLY 2 4 4 4 5 5 7 9 )
CHANGE VARIABLE PLAIN ' ' FITTED-DISTRIBUTION Gamma K-Lambda-Low 'FIT' 'FIT' '0' RESULT SIMUL
CHANGE VARIABLE PLAIN ' ' DISTRIBUTION Weibull Alp-Beta-Low '10' '2' '0'

% A study of the probability of failure over the load is the distribution of the strength.
CREATE VARIABLE LOAD ' ' FIXED 5
CREATE VARIABLE MARGIN ' ' FUNCTION Difference 'PLAIN' 'LOAD'
SELECT ANALYSIS-METHOD PROBABILITY-ANALYSIS FORM
DEFINE PARAMETER-STUDY LOAD ( ONLY 5 10 20 )
RUN PROBABILITY-ANALYSIS SINGLE-EVENT MARGIN < 0
SAVE RESULT STRENGTH 'Failures by load'
CREATE VARIABLE AGAIN ' ' FITTED-DISTRIBUTION Weibull Alp-Beta-Low 'FIT' 'FIT' '0' RESULT STRENGTH
PRINT VARIABLE ( ONLY 'AGAIN' 'MOMENTS' )
% Another input sequence keeps the data, and fractiles can be taken as observations.
CHANGE VARIABLE AGAIN ' ' : : Mean-StD-Low 'FIT' 'FIT' '0' : : :
CHANGE VARIABLE AGAIN ' ' : : : : : : OBSERVATION : :
