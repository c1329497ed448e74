% A welded joint between two tubes, from July 1995 on for 30 years. Units: N, m, years.
SET TITLE 'Jacket A, row B' ;
DEFINE SERVICE-LIFE 1995.5 $1995.5 + 30$
CREATE FATIGUE-POINT W1 'Brace to leg' TUBE 0.9 0.032

% Stress ranges with P(range > s) = exp(-(s/A)**B): ln A, 1/B, cycles per second.
ASSIGN STRESS-RANGE W1 WEIBULL-AB 15.7 1.25 0.16
ASSIGN UNCERTAINTY VALUE W1-lnA STDV 0.2
ASSIGN SN-CURVE W1 NS-T-SEA
RUN SN-ANALYSIS FAILURE-PROBABILITY W1
PRINT SN-ANALYSIS FAILURE-PROBABILITY W1
