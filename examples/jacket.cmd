% Fatigue of a jacket, from its frame to failure probabilities. The frame comes from another program;
% the tool makeframe makes this one of a text. Beside the program that ./run has built:
%   build/release/makeframe examples/jacket.frame jacket
%   ./run /NAME=jacket /COMMAND-FILE=examples/jacket.cmd
% Units: m, N, s. What the comments tell comes from the forces, which are invented.
DEFINE SERVICE-LIFE 2020 2045

% The sea: rows of wave height, period and probability, and how often waves come from where.
CREATE WAVE-STATISTICS SITE 'All year' SCATTER-DIAGRAM PROBABILITY ( ONLY
    1.0 5.0 0.45   2.5 6.5 0.37   4.5 8.0 0.14   7.0 10.0 0.035   10.0 12.0 0.005 )
ASSIGN WAVE-DIRECTION-PROBABILITY   0 0.20
ASSIGN WAVE-DIRECTION-PROBABILITY  45 0.25
ASSIGN WAVE-DIRECTION-PROBABILITY  90 0.15
ASSIGN WAVE-DIRECTION-PROBABILITY 135 0.10
ASSIGN WAVE-DIRECTION-PROBABILITY 180 0.10
ASSIGN WAVE-DIRECTION-PROBABILITY 225 0.05
ASSIGN WAVE-DIRECTION-PROBABILITY 270 0.05
ASSIGN WAVE-DIRECTION-PROBABILITY 315 0.10
ASSIGN WAVE-STATISTICS   0 SITE
ASSIGN WAVE-STATISTICS  45 SITE
ASSIGN WAVE-STATISTICS  90 SITE
ASSIGN WAVE-STATISTICS 135 SITE
ASSIGN WAVE-STATISTICS 180 SITE
ASSIGN WAVE-STATISTICS 225 SITE
ASSIGN WAVE-STATISTICS 270 SITE
ASSIGN WAVE-STATISTICS 315 SITE

% A fatigue point at each kind of joint: the joint, the brace, the side of the weld, and a hot spot
% of the brace's section (1 and 13 are saddles, 7 and 19 crowns). Dimensions, SCFs, transfer
% functions and the SN curve come from the frame. That curve is one for designs, without scatter: the
% probabilities below only compare the joints. study.cmd has a curve with scatter.
CREATE FATIGUE-POINT T1 'Horizontal on leg' JOINT 102 H13 CHORD 1
CREATE FATIGUE-POINT K1 'Two diagonals on leg' JOINT 102 K1 CHORD 7
CREATE FATIGUE-POINT X1 'Crossing diagonals' JOINT X X3 CHORD 1
CREATE FATIGUE-POINT Y1 'Diagonal on leg' JOINT 402 Y1 BRACE 1
PRINT FATIGUE-POINT ( ONLY T1 K1 X1 Y1 )

% The SCFs are the largest uncertainty.
ASSIGN UNCERTAINTY VALUE T1-SFactor COV 0.15
ASSIGN UNCERTAINTY VALUE K1-SFactor COV 0.15
ASSIGN UNCERTAINTY VALUE X1-SFactor COV 0.15
ASSIGN UNCERTAINTY VALUE Y1-SFactor COV 0.15
DEFINE SN-ANALYSIS FAILURE-PROBABILITY NUMBER-OF-TIME-STEPS 5
RUN SN-ANALYSIS FAILURE-PROBABILITY T1
RUN SN-ANALYSIS FAILURE-PROBABILITY K1
RUN SN-ANALYSIS FAILURE-PROBABILITY X1
RUN SN-ANALYSIS FAILURE-PROBABILITY Y1
PRINT SN-ANALYSIS FAILURE-PROBABILITY T1
PRINT SN-ANALYSIS FAILURE-PROBABILITY K1
PRINT SN-ANALYSIS FAILURE-PROBABILITY X1
PRINT SN-ANALYSIS FAILURE-PROBABILITY Y1

% The jacket with its fatigue points, in the plot file.
DISPLAY LABEL FATIGUE-POINT ON
DISPLAY MEMBER ALL-MEMBERS
PLOT
