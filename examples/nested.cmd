% An event on the probability of another event: how likely is a part too weak, by a rule that allows 1 per
% cent? Run it with the menus of engine-menus.txt, which tells how, on a new model. Every command must
% work as it stands; the comments give the true values.

% The margin T of a part varies around the mean M of its make, which nobody knows exactly.
CREATE VARIABLE M 'Mean margin of the make' DISTRIBUTION Normal Mean-StD '3' '0.5'
CREATE VARIABLE T 'Margin of a part' DISTRIBUTION Normal Mean-StD 'M' '1'
CREATE EVENT FAILS 'A part fails' SINGLE T < 0
CREATE VARIABLE PFAIL 'How likely a part fails' PROBABILITY PROBABILITY FAILS

% For each M the probability is computed anew.
ASSIGN CONDITIONING PFAIL ( ONLY 'M' )

% Phi(-M) is above 0.01 where M is below 2.32635: the reliability index is (3 - 2.32635) / 0.5 = 1.3473,
% the probability 8.89411E-02.
DEFINE ANALYSIS-OPTION SENSITIVITY ALL
RUN PROBABILITY-ANALYSIS SINGLE-EVENT PFAIL > 0.01
PRINT RESULT ALL
